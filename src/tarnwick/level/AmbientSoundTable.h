#pragma once

#include <string>
#include <string_view>

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Sound {

/// The ambient sounds of whole levels and of places in them.
enum class AmbientType {
    Unknown = 0,
    Birds = 1,
    Pigeon = 2,
    GarbageFlies = 3,
    RoomRadio = 4,
    Clock = 5,
    Building = 6,
    LevelSandstone = 7,
    LevelDefault = 8
};
ENUM_NAMES(AmbientType, Unknown, Birds, Pigeon, GarbageFlies, RoomRadio, Clock, Building, LevelSandstone,
           LevelDefault)

/// The tags that assign ambient sounds to a level's objects, such as "AmbientType/Birds".
class AmbientSoundTable {
  public:
    static std::string TagOf(AmbientType type);
    /// Returns Unknown for other tags, and logs an error.
    static AmbientType TypeOf(std::string_view tag);
    static bool Contains(std::string_view tag);
};

}  // namespace Vornhelm::Tarnwick::Sound
