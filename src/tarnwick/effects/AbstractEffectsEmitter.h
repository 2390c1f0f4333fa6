#pragma once

#include "tarnwick/core/Singleton.h"
#include "tarnwick/settings/VideoSettingsStore.h"

namespace Vornhelm::Tarnwick::Effects {

/// How many effects of a kind there are at once, by the quality that the player has chosen.
struct EffectDetails {
    RECORD(EffectDetails)

    int32_t CountFor(Settings::Video::QualityLevel quality) const;

    int32_t _highDetailCount = 0;  // also for the quality above
    int32_t _mediumDetailCount = 0;
    int32_t _lowDetailCount = 0;
    int32_t _veryLowDetailCount = 0;
};

/// Base of what shows short effects. They are all made when a level begins, and again when the player chooses
/// another quality, so that a shot makes nothing new.
template <class T>
class AbstractEffectsEmitter : public LazySingleton<T> {
  protected:
    /// Once; until then nothing is shown.
    void Setup(const EffectDetails& details) {
        _details = details;
        Resize(GetEffectsCount());
        Settings::VideoSettingsStore::Instance().AddEffectsQualityChanged(QualityListener());
    }
    /// Destroys all effects, also those that are seen just now.
    virtual void Clear() = 0;
    virtual void Resize(int count) = 0;

    void WhenDestroyed() override {
        Settings::VideoSettingsStore::Instance().RemoveEffectsQualityChanged(QualityListener());
        LazySingleton<T>::WhenDestroyed();
    }

  private:
    int GetEffectsCount() const {
        return _details.CountFor(Settings::VideoSettingsStore::Instance().EffectsQuality());
    }
    void OnEffectsQualityChanged() {
        Clear();
        Resize(GetEffectsCount());
    }
    Action<> QualityListener() { return {this, &AbstractEffectsEmitter::OnEffectsQualityChanged}; }

    EffectDetails _details;
};

}  // namespace Vornhelm::Tarnwick::Effects
