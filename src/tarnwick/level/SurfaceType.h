#pragma once

#include <string>
#include <string_view>

#include "engine/runtime/EnumMembers.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// What a surface is made of: how far bullets go through it, how steps on it sound. The numbers travel
/// between players.
enum class SurfaceType {
    Unknown = 0,
    Glass = 1,
    Cardboard = 2,
    MetalGrate = 3,
    Wood = 4,
    Plaster = 5,
    Tile = 6,
    Metal = 7,
    Concrete = 8,
    Brick = 9,
    SolidMetal = 10,
    ThinMetal = 11,
    ThinWood = 12,
    Character = 13,  // the shapes by which players are hit
    Ground = 14,
};
ENUM_MEMBERS(SurfaceType)

/// The tags by which colliders tell their surface: "Surface/Wood".
class SurfaceTypes {
  public:
    static std::string TagOf(SurfaceType type);
    /// Unknown for other tags, with an error in the log.
    static SurfaceType FromTag(std::string_view tag);
    static bool IsSurfaceTag(std::string_view tag);
    /// Whether this number, which may come from another player, means a surface.
    static bool Exists(SurfaceType type);
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
