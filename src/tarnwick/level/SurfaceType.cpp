#include "tarnwick/level/SurfaceType.h"

#include <algorithm>

#include "tarnwick/level/PrefixedNames.h"

namespace Vornhelm::Tarnwick::Player::Hit {

constexpr PrefixedNames<SurfaceType> Tags("Surface/");

std::string SurfaceTypes::TagOf(SurfaceType type) {
    return Tags.Of(type);
}

SurfaceType SurfaceTypes::FromTag(std::string_view tag) {
    return Tags.Read(tag);
}

bool SurfaceTypes::IsSurfaceTag(std::string_view tag) {
    return Tags.Find(tag).has_value();
}

bool SurfaceTypes::Exists(SurfaceType type) {
    const auto& members = EnumTableOf(type).Members();
    return std::ranges::find(members, std::int64_t(type), &Engine::EnumTable::Member::number) !=
           members.end();
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
