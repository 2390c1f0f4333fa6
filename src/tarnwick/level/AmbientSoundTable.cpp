#include "tarnwick/level/AmbientSoundTable.h"

#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::Sound {
namespace {

constexpr std::string_view Prefix = "AmbientType/";

const Engine::EnumTable::Member* Find(std::string_view tag) {
    if (!tag.starts_with(Prefix)) return nullptr;
    return EnumTableOf(AmbientType{}).Find(tag.substr(Prefix.size()), false);
}

}  // namespace

std::string AmbientSoundTable::TagOf(AmbientType type) {
    return std::string(Prefix) + Engine::EnumName(type);
}

AmbientType AmbientSoundTable::TypeOf(std::string_view tag) {
    if (const auto* member = Find(tag)) return AmbientType(member->number);
    Log::Of<AmbientSoundTable>().Error("No sound of a level has the tag '" + std::string(tag) + "'");
    return AmbientType::Unknown;
}

bool AmbientSoundTable::Contains(std::string_view tag) {
    return Find(tag) != nullptr;
}

}  // namespace Vornhelm::Tarnwick::Sound
