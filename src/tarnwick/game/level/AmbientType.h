#pragma once

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Sound {

/// What is heard in a level without anybody doing something. Objects name theirs by their tag:
/// "AmbientType/Birds".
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

}  // namespace Vornhelm::Tarnwick::Sound
