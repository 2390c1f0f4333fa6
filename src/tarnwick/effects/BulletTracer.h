#pragma once

#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Effects {

class BulletTraceEffectParams;

/// A streak of light that flies along a bullet's path.
class BulletTracer : public Component {
    REFLECTED(BulletTracer, Component)

  public:
    void Initialize(const AssetRef<BulletTraceEffectParams>& parameters);
    /// The streak stays hidden if the hit is right in front of the muzzle.
    void Launch(const Vector3& start, const Vector3& end, BulletTraceType type, bool isTps,
                bool isCollimatorView);
    void Advance();
    bool IsFlying() const { return _isFlying; }

  private:
    void SetFlying(bool isFlying);

    AssetRef<BulletTraceEffectParams> _parameters;
    Ref<MeshRenderer> _renderer;
    bool _isFlying = false;
    bool _isTps = false;
    Vector3 _start, _direction;
    float _distance = 0, _length = 0;  // from `_start` to the streak, and to the path's end
    float _speed = 0;
    float _scaleXY = 1, _scaleZ = 1;
};

}  // namespace Vornhelm::Tarnwick::Effects
