#include "tarnwick/backend/client/services/PlayerStatusService.h"

#include "tarnwick/backend/client/models/Converters.h"
#include "tarnwick/backend/client/services/AvatarCache.h"

namespace Vornhelm::Brannic {

PlayerStatusService::PlayerStatusService(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection), _remote(connection), _avatars(AvatarCache::Instance()) {}

void PlayerStatusService::Load() {
    const auto message = _remote.GetPlayer();
    if (!message) throw Engine::NullReferenceError("the backend does not know the local player");
    const auto player = BackendPlayerConverter::ToModel(*message);
    _localPlayer.Set(player);
    _avatars->LoadAndStoreAvatar(player);
}

Engine::Task<> PlayerStatusService::SetOnlineStatus() {
    return RunAsync([this] {
        _remote.SetOnlineStatus();
        SetLocalStatus(OnlineStatus::StateOnline);
    });
}

Engine::Task<> PlayerStatusService::SetAwayStatus() {
    return RunAsync([this] {
        _remote.SetAwayStatus();
        SetLocalStatus(OnlineStatus::StateAway);
    });
}

void PlayerStatusService::SetLocalStatus(OnlineStatus status) {
    const auto player = LocalPlayer();
    if (!player) return;
    if (const auto present = player->Status()) {
        present->SetOnlineStatus(status);
    } else {
        player->SetStatus(std::make_shared<PlayerStatus>(status));
    }
}

Engine::Task<> PlayerStatusService::SetPlayerName(std::string name) {
    return RunAsync([this, name = std::move(name)] {
        _remote.SetPlayerName(name);
        if (const auto player = LocalPlayer()) player->SetName(name);
    });
}

Engine::Task<> PlayerStatusService::SetPlayerAvatar(BackendPlayer::Picture picture) {
    if (!picture) throw Engine::ArgumentNullError("picture");
    return RunAsync([this, picture = std::move(picture)] {
        const std::string id = _remote.SetPlayerAvatar(*picture);
        if (const auto player = LocalPlayer()) {
            player->SetAvatarId(id);
            player->SetAvatarImage(picture);
        }
        _avatars->WriteAvatarFile(id, picture);
    });
}

Engine::Task<> PlayerStatusService::SetPlayerFirebaseToken(std::string token) {
    if (token.empty()) throw Engine::ArgumentNullError("token");
    return RunAsync([this, token = std::move(token)] { _remote.SetPlayerFirebaseToken(token); });
}

}  // namespace Vornhelm::Brannic
