#pragma once

#include "engine/physics/CapsuleCollider.h"
#include "tarnwick/effects/BulletTraceEffectParams.h"
#include "tarnwick/effects/SoundRing.h"

namespace Vornhelm::Tarnwick::Effects {

/// Lets the player hear bullets that pass close by.
class BulletTraceCameraTrigger : public Component {
    REFLECTED(BulletTraceCameraTrigger, Component)

  public:
    void Setup(const TraceSoundParameters& parameters);
    /// Throws InvalidOperationError if called before Setup.
    void CheckNearMiss(const Vector3& start, const Vector3& end);

  protected:
    void WhenDestroyed() override { _sounds.Release(); }

  private:
    Ref<CapsuleCollider> _capsule;
    SoundRing _sounds;
};

}  // namespace Vornhelm::Tarnwick::Effects
