#pragma once

#include <string>
#include <string_view>

#include "engine/runtime/EnumMembers.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// What a surface is made of. Determines how far bullets go through it and how steps on it sound. The numbers
/// are sent between players.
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
    Character = 13,  // the hitboxes of players
    Ground = 14,
};
ENUM_MEMBERS(SurfaceType)

/// The tags that assign surfaces to colliders, such as "Surface/Wood".
class SurfaceTypes {
  public:
    static std::string TagOf(SurfaceType type);
    /// Returns Unknown for other tags, and logs an error.
    static SurfaceType FromTag(std::string_view tag);
    static bool IsSurfaceTag(std::string_view tag);
    /// Whether this number, which may come from another player, is a surface.
    static bool Exists(SurfaceType type);
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
