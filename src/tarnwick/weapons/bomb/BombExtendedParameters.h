#pragma once

#include "engine/drawing/LensFlare.h"
#include "tarnwick/core/Engine.h"

namespace Engine {
class ParticleSystem;
}

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// How fast the planted bomb beeps from a certain moment on.
struct BombBeepStep {
    RECORD(BombBeepStep)
    float _time = 0;      // seconds that are left when the step begins; the first one begins with the plant
    float _interval = 0;  // seconds from one beep to the next
};

/// How the bomb shines, beeps and explodes once nobody carries it: the asset Weapons/Bomb/Bomb_Extended.
class BombExtendedParameters : public Asset {
    REFLECTED(BombExtendedParameters, Asset)

  public:
    // --- Where it is planted ---

    /// Degrees. The planter's heading takes the place of the second.
    const Vector3& BombRotation() const { return _bombRotation; }
    /// From the point on the ground, in metres.
    const Vector3& BombOffset() const { return _bombOffset; }

    // --- Until it goes off ---

    /// By falling times. Without any it beeps in every frame.
    const std::vector<BombBeepStep>& BeepSteps() const { return _beepSteps; }
    /// So many seconds before the end it stops beeping and shines without a break.
    float FinalClipTime() const { return _finalClipTime; }
    float PlantedIndicatorBrightness() const { return _plantedIndicatorBrightness; }
    const AssetRef<Flare>& PlantedIndicatorFlare() const { return _plantedIndicatorFlare; }
    /// Of the last seconds, and of a bomb that somebody has dropped.
    const AssetRef<Flare>& DetonatedIndicatorFlare() const { return _detonatedIndicatorFlare; }

    // --- Dropped ---

    float IndicatorBrightness() const { return _indicatorBrigthnes; }
    /// Seconds from one flash to the next.
    float IndicatorSignalInterval() const { return _indicatorSignalInterval; }

    // --- The explosion ---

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
