#include "tarnwick/level/SurfaceType.h"

#include <algorithm>

#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::Player::Hit {
namespace {

constexpr std::string_view Prefix = "Surface/";

const Engine::EnumTable::Member* Find(std::string_view tag) {
    if (!tag.starts_with(Prefix)) return nullptr;
    return EnumTableOf(SurfaceType{}).Find(tag.substr(Prefix.size()), false);
}

}  // namespace

std::string SurfaceTypes::TagOf(SurfaceType type) {
    return std::string(Prefix) + Engine::EnumName(type);
}

SurfaceType SurfaceTypes::FromTag(std::string_view tag) {
    if (const auto* member = Find(tag)) return SurfaceType(member->number);
    Log::Of<SurfaceTypes>().Error("No surface has the tag '" + std::string(tag) + "'");
    return SurfaceType::Unknown;
}

bool SurfaceTypes::IsSurfaceTag(std::string_view tag) {
    return Find(tag) != nullptr;
}

bool SurfaceTypes::Exists(SurfaceType type) {
    const auto& members = EnumTableOf(type).Members();
    return std::ranges::find(members, std::int64_t(type), &Engine::EnumTable::Member::number) !=
           members.end();
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
