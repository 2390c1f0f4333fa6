#pragma once

#include <deque>

#include "engine/drawing/Camera.h"
#include "tarnwick/effects/AbstractEffectsEmitter.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Effects {

class BulletTraceCameraTrigger;
class BulletTraceEffectParams;
class BulletTracer;

/// The light that a bullet draws through the air, and its whizz when it passes the player closely.
class BulletTraceEmitter : public AbstractEffectsEmitter<BulletTraceEmitter> {
    REFLECTED(BulletTraceEmitter, AbstractEffectsEmitter<BulletTraceEmitter>)

  public:
    /// Once for each level, with the camera whose player hears near misses.
    void Setup(const Ref<Camera>& camera);
    /// `isTps` for shots of others, `isCollimatorView` while the player looks through a collimator sight.
    void Emit(const Vector3& startPosition, const Vector3& endPosition, BulletTraceType type, bool isTps,
              bool isCollimatorView);

  protected:
    void Resize(int count) override;
    void Clear() override;
    void EachFrame() override;

  private:
    AssetRef<BulletTraceEffectParams> _parameters;
    Ref<BulletTraceCameraTrigger> _cameraTrigger;
    std::deque<Ref<BulletTracer>> _resting, _flying;  // the longest first
};

}  // namespace Vornhelm::Tarnwick::Effects
