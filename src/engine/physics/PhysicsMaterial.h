#pragma once

#include "engine/scene/Asset.h"

namespace Engine {

/// The physical properties of a surface. Where two surfaces touch, the mean of both applies.
class PhysicsMaterial : public Asset {
    REFLECTED(PhysicsMaterial, Asset)

  public:
    PhysicsMaterial() = default;
    PhysicsMaterial(float friction, float bounciness) : _friction(friction), _bounciness(bounciness) {}

    /// 0 is ice, 1 is rubber.
    float Friction() const { return _friction; }
    /// The fraction of the speed that a bounce keeps, 0 to 1.
    float Bounciness() const { return _bounciness; }

  private:
    float _friction = 0.6f;
    float _bounciness = 0;
};

}  // namespace Engine
