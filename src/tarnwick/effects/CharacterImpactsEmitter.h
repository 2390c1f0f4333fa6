#pragma once

#include "tarnwick/effects/SimpleEffectsEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

/// assets/Settings/CharacterImpactParams.yaml
class CharacterImpactParams : public Asset {
    REFLECTED(CharacterImpactParams, Asset)

  public:
    const Ref<ParticleSystem>& Particles() const { return _particles; }
    const EffectDetails& Details() const { return _effectDetails; }

  private:
    Ref<ParticleSystem> _particles;
    EffectDetails _effectDetails;
};

class CharacterImpactsEmitter;
using CharacterImpactEffects = SimpleEffectsEmitter<CharacterImpactsEmitter, int>;

/// The particles where a bullet or a knife hits a player.
class CharacterImpactsEmitter : public CharacterImpactEffects {
    REFLECTED(CharacterImpactsEmitter, CharacterImpactEffects)

  public:
    /// Called once per level.
    void Setup();
    /// `direction` is the bullet's or the knife's. `isLocal` is true for the local player's own hits, whose
    /// particles are the last to be cut off if there are too many.
    void Emit(const Vector3& position, const Vector3& direction, bool isLocal);

  protected:
    std::vector<int> GetKeys() const override { return {OnlyKind}; }
    Ref<ParticleSystem> GetTemplate(const int& key) const override { return _parameters->Particles(); }

  private:
    static constexpr int OnlyKind = 1;
    AssetRef<CharacterImpactParams> _parameters;
};

}  // namespace Vornhelm::Tarnwick::Effects
