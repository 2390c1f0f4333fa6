#pragma once

#include "tarnwick/level/SurfaceType.h"

namespace Vornhelm::Tarnwick::Sound {

/// The sound of a surface under feet and dropped weapons: the `surface` parameter of their sound events.
class SurfaceSoundTable {
  public:
    static constexpr int Stone = 0;
    static constexpr int Default = 1;
    static constexpr int Wood = 2;
    static constexpr int Metal = 3;

    static constexpr int Lookup(Player::Hit::SurfaceType surface) {
        using enum Player::Hit::SurfaceType;
        // No default, so that a new surface does not compile until it is added here.
        switch (surface) {
            case Plaster:
            case Tile:
            case Concrete:
            case Brick:
                return Stone;
            case SurfaceType::Wood:
            case ThinWood:
                return SurfaceSoundTable::Wood;
            case MetalGrate:
            case SurfaceType::Metal:
            case SolidMetal:
            case ThinMetal:
                return SurfaceSoundTable::Metal;
            case Unknown:
            case Glass:
            case Cardboard:
            case Character:
            case Ground:
                break;
        }
        return Default;
    }

  private:
    using SurfaceType = Player::Hit::SurfaceType;
};

}  // namespace Vornhelm::Tarnwick::Sound
