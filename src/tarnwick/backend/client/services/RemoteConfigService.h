#pragma once

#include <map>
#include <optional>

#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/remote/GameSettingsRemoteService.h"

namespace Vornhelm::Brannic {

/// Settings that the backend stores for the game. There are none between sessions.
class RemoteConfigService : public ServiceSingleton<RemoteConfigService> {
  public:
    using SettingsMap = std::map<std::string, std::string>;

    explicit RemoteConfigService(const std::shared_ptr<RpcSupport::RpcConnection>& connection);

    SettingsMap Settings() const { return _settings.Get(); }
    std::optional<std::string> GetValue(const std::string& key) const;

    void Load() override;
    void Reset() override { _settings.Set({}); }

  private:
    const GameSettingsRemoteService _remote;
    Guarded<SettingsMap> _settings;
};

}  // namespace Vornhelm::Brannic
