#include "tarnwick/backend/client/services/RemoteConfigService.h"

#include "protocol/backend/GameSettings.pb.h"

namespace Vornhelm::Brannic {

RemoteConfigService::RemoteConfigService(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection), _remote(connection) {}

void RemoteConfigService::Load() {
    const auto pairs = _remote.GetGameSettings();
    _settings.Change([&](SettingsMap& settings) {
        for (const Protobuf::StringPair& pair : pairs) settings[pair.key()] = pair.value();
    });
}

std::optional<std::string> RemoteConfigService::GetValue(const std::string& key) const {
    return _settings.Read([&](const SettingsMap& settings) {
        const auto setting = settings.find(key);
        return setting == settings.end() ? std::nullopt : std::optional(setting->second);
    });
}

}  // namespace Vornhelm::Brannic
