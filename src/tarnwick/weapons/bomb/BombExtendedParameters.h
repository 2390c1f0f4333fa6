#pragma once

#include "engine/drawing/LensFlare.h"
#include "tarnwick/core/Engine.h"

namespace Engine {
class ParticleSystem;
}

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// How fast the planted bomb beeps from a certain time on.
struct BombBeepStep {
    RECORD(BombBeepStep)
    float _time = 0;      // seconds left when this step begins; the first one begins on planting
    float _interval = 0;  // seconds between two beeps
};

/// How the bomb flashes, beeps and explodes once nobody carries it: the asset Weapons/Bomb/Bomb_Extended.
class BombExtendedParameters : public Asset {
    REFLECTED(BombExtendedParameters, Asset)

  public:
    // --- Position when planted ---

    /// In degrees. The second angle is replaced by the planter's heading.
    const Vector3& BombRotation() const { return _bombRotation; }
    /// From the point on the ground, in metres.
    const Vector3& BombOffset() const { return _bombOffset; }

    // --- Countdown ---

    /// In descending order of time. If empty, the bomb is silent until its last seconds.
    const std::vector<BombBeepStep>& BeepSteps() const { return _beepSteps; }
    /// How many seconds before the explosion the bomb stops beeping and shines constantly.
    float FinalClipTime() const { return _finalClipTime; }
    float PlantedIndicatorBrightness() const { return _plantedIndicatorBrightness; }
    const AssetRef<Flare>& PlantedIndicatorFlare() const { return _plantedIndicatorFlare; }
    /// For the last seconds, and for a dropped bomb.
    const AssetRef<Flare>& DetonatedIndicatorFlare() const { return _detonatedIndicatorFlare; }

    // --- Dropped ---

    float IndicatorBrightness() const { return _indicatorBrigthnes; }
    /// Seconds between two flashes.
    float IndicatorSignalInterval() const { return _indicatorSignalInterval; }

    // --- Explosion ---

    const Ref<ParticleSystem>& ExplosionParticle() const { return _explosionParticle; }
    /// From the bomb, in metres.
    const Vector3& ExplosionParticleOffset() const { return _explosionParticleOffset; }

  private:
    Ref<ParticleSystem> _explosionParticle;
    Vector3 _bombRotation, _bombOffset, _explosionParticleOffset;
    std::vector<BombBeepStep> _beepSteps;
    float _finalClipTime = 0;
    float _plantedIndicatorBrightness = 0;
    AssetRef<Flare> _plantedIndicatorFlare, _detonatedIndicatorFlare;
    float _indicatorBrigthnes = 0;
    float _indicatorSignalInterval = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
