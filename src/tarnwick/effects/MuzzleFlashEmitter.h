#pragma once

#include "tarnwick/effects/SimpleEffectsEmitter.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Effects {

struct MuzzleFlashParam {
    RECORD(MuzzleFlashParam)
    MuzzleFlashType _type{};
    Ref<ParticleSystem> _particles;
};

/// assets/Settings/MuzzleFlashParams.yaml
class MuzzleFlashParams : public Asset {
    REFLECTED(MuzzleFlashParams, Asset)

  public:
    const EffectDetails& Details() const { return _effectDetails; }
    /// Returns the last one of a type, or null if there is none.
    Ref<ParticleSystem> Find(MuzzleFlashType type) const;

  private:
    EffectDetails _effectDetails;
    std::vector<MuzzleFlashParam> _params;
};

/// In first person, the flash is drawn with the arms, by a camera of their own.
struct MuzzleFlashKey {
    std::string ToText() const { return EnumName(type) + (isFps ? " (first person)" : ""); }
    auto operator<=>(const MuzzleFlashKey&) const = default;

    MuzzleFlashType type{};
    bool isFps = false;
};

class MuzzleFlashEmitter;
using MuzzleFlashEffects = SimpleEffectsEmitter<MuzzleFlashEmitter, MuzzleFlashKey>;

class MuzzleFlashEmitter : public MuzzleFlashEffects {
    REFLECTED(MuzzleFlashEmitter, MuzzleFlashEffects)

  public:
    /// Called once per level.
    void Setup();
    /// `isFps` is true for the gun of the player whose view is shown.
    void Emit(MuzzleFlashType type, const Vector3& position, const Vector3& direction, bool isFps);

  protected:
    std::vector<MuzzleFlashKey> GetKeys() const override;
    Ref<ParticleSystem> GetTemplate(const MuzzleFlashKey& key) const override;
    void OnInstanceCreated(const MuzzleFlashKey& key, const Ref<ParticleSystem>& particles) override;

  private:
    AssetRef<MuzzleFlashParams> _parameters;
};

}  // namespace Vornhelm::Tarnwick::Effects
