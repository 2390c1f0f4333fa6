#pragma once

#include "tarnwick/core/Singleton.h"
#include "tarnwick/settings/VideoSettingsStore.h"

namespace Vornhelm::Tarnwick::Effects {

/// The maximum number of simultaneous effects of one emitter, by the quality that the player has chosen.
struct EffectDetails {
    RECORD(EffectDetails)

    int32_t CountFor(Settings::Video::QualityLevel quality) const;

    int32_t _highDetailCount = 0;  // for High and above
    int32_t _mediumDetailCount = 0;
    int32_t _lowDetailCount = 0;
    int32_t _veryLowDetailCount = 0;
};

/// Base of emitters of short effects. All effects are created when a level begins, and again when the player
/// changes the quality, so that a shot creates nothing.
template <class T>
class AbstractEffectsEmitter : public LazySingleton<T> {
  protected:
    /// Called once; until then, nothing is shown.
    void Setup(const EffectDetails& details) {
        _details = details;
        Resize(GetEffectsCount());
        Settings::VideoSettingsStore::Instance().AddEffectsQualityChanged(QualityListener());
    }
    /// Destroys all effects, including those that are visible.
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
