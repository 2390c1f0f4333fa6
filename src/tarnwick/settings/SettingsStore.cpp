#include "tarnwick/settings/SettingsStore.h"

#include <algorithm>

#include "engine/system/Device.h"

namespace Vornhelm::Tarnwick::Settings {

std::string SettingsKey(const std::string& name) {
    return name + ".settings." + Device::Current().id;
}

JsonMap ParseSettings(const std::string& json) {
    if (json.empty()) return {};
    try {
        const Json stored = Json::Parse(json);
        if (stored.IsMap()) return stored.AsMap();
    } catch (const JsonError&) {
        // Malformed text counts as no settings.
    }
    return {};
}

bool IsKnownSetting(const Type& type, const std::string& name, const void* record) {
    const Field* const field = type.FindField(name);
    if (!field || !field->type->names) return true;
    const int64_t number = field->type->integer->get(field->In(record));
    const auto& members = field->type->names->Members();
    return std::any_of(members.begin(), members.end(),
                       [=](const EnumTable::Member& member) { return member.number == number; });
}

}  // namespace Vornhelm::Tarnwick::Settings
