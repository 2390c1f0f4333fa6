#include "tarnwick/level/AmbientSoundTable.h"

#include "tarnwick/level/PrefixedNames.h"

namespace Vornhelm::Tarnwick::Sound {

constexpr PrefixedNames<AmbientType> Tags("AmbientType/");

std::string AmbientSoundTable::TagOf(AmbientType type) {
    return Tags.Of(type);
}

AmbientType AmbientSoundTable::TypeOf(std::string_view tag) {
    return Tags.Read(tag);
}

bool AmbientSoundTable::Contains(std::string_view tag) {
    return Tags.Find(tag).has_value();
}

}  // namespace Vornhelm::Tarnwick::Sound
