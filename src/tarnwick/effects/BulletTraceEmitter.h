#pragma once

#include <deque>

#include "engine/drawing/Camera.h"
#include "tarnwick/effects/AbstractEffectsEmitter.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Effects {

class BulletTraceCameraTrigger;
class BulletTraceEffectParams;
class BulletTracer;

/// The streaks of light that bullets draw through the air, and their whizz when they pass close to the
/// player.
class BulletTraceEmitter : public AbstractEffectsEmitter<BulletTraceEmitter> {
    REFLECTED(BulletTraceEmitter, AbstractEffectsEmitter<BulletTraceEmitter>)

  public:
    /// Called once per level, with the camera at which near misses are heard.
    void Setup(const Ref<Camera>& camera);
    /// `isTps` is false if the gun is seen in first person, even by a spectator. `isCollimatorView` is true
    /// while the player looks through a collimator sight.
    void Emit(const Vector3& startPosition, const Vector3& endPosition, BulletTraceType type, bool isTps,
              bool isCollimatorView);

  protected:
    void Resize(int count) override;
    void Clear() override;
    void EachFrame() override;

  private:
    AssetRef<BulletTraceEffectParams> _parameters;
    Ref<BulletTraceCameraTrigger> _cameraTrigger;
    std::deque<Ref<BulletTracer>> _idleTracers, _flyingTracers;  // longest idle or flying first
};

}  // namespace Vornhelm::Tarnwick::Effects
