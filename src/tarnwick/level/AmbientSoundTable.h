#pragma once

#include <string>
#include <string_view>

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Sound {

/// What is heard in a level without anybody doing something.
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

/// The tags by which objects of a level tell what is heard there: "AmbientType/Birds".
class AmbientSoundTable {
  public:
    static std::string TagOf(AmbientType type);
    /// Unknown for other tags, with an error in the log.
    static AmbientType TypeOf(std::string_view tag);
    static bool Contains(std::string_view tag);
};

}  // namespace Vornhelm::Tarnwick::Sound
