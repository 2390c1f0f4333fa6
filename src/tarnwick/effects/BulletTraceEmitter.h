#pragma once

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Effects {

/// The light that a bullet draws through the air, and its whizz when it passes the player closely.
class BulletTraceEmitter : public LazySingleton<BulletTraceEmitter> {
    REFLECTED(BulletTraceEmitter, LazySingleton<BulletTraceEmitter>)

  public:
    /// Once for each level, with the camera whose player hears near misses.
    void Setup(const Ref<Camera>& camera);
    /// `isTps` for shots of others, `isCollimatorView` while the player looks through a collimator sight.
    void Emit(const Vector3& startPosition, const Vector3& endPosition, BulletTraceType type, bool isTps,
              bool isCollimatorView);
};

}  // namespace Vornhelm::Tarnwick::Effects
