#pragma once

#include <string>

#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/backend/client/remote/PlayerRemoteService.h"

namespace Vornhelm::Brannic {

class AvatarCache;

/// The local player's own record. Changes apply to it after the server has accepted them.
class PlayerStatusService : public ServiceSingleton<PlayerStatusService> {
  public:
    explicit PlayerStatusService(const std::shared_ptr<RpcSupport::RpcConnection>& connection);

    /// Null before the first sign-in; each session has a new record.
    std::shared_ptr<BackendPlayer> LocalPlayer() const { return _localPlayer.Get(); }

    Engine::Task<> SetOnlineStatus();
    Engine::Task<> SetAwayStatus();
    Engine::Task<> SetPlayerName(std::string name);
    Engine::Task<> SetPlayerAvatar(BackendPlayer::Picture picture);
    /// Sets where push notifications are sent. Throws if the token is empty.
    Engine::Task<> SetPlayerFirebaseToken(std::string token);

    void Load() override;

  private:
    void SetLocalStatus(OnlineStatus status);

    const PlayerRemoteService _remote;
    const std::shared_ptr<AvatarCache> _avatars;
    Guarded<std::shared_ptr<BackendPlayer>> _localPlayer;
};

}  // namespace Vornhelm::Brannic
