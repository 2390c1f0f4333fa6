#pragma once

#include "engine/scene/Asset.h"

namespace Engine {

/// How a surface feels to bodies. Where two meet, the mean of both counts.
class PhysicsMaterial : public Asset {
    REFLECTED(PhysicsMaterial, Asset)

  public:
    PhysicsMaterial() = default;
    PhysicsMaterial(float friction, float bounciness) : _friction(friction), _bounciness(bounciness) {}

    /// 0 is ice, 1 is rubber.
    float Friction() const { return _friction; }
    /// The share of speed that a bounce keeps, 0 to 1.
    float Bounciness() const { return _bounciness; }

  private:
    float _friction = 0.6f;
    float _bounciness = 0;
};

}  // namespace Engine
