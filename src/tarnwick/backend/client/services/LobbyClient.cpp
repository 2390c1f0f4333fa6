#include "tarnwick/backend/client/services/LobbyClient.h"

#include <algorithm>

#include "tarnwick/backend/client/models/Converters.h"
#include "tarnwick/backend/client/services/AvatarCache.h"
#include "tarnwick/backend/client/services/LobbyEventListener.h"
#include "tarnwick/backend/client/services/LocalPlayerCheck.h"

namespace Vornhelm::Brannic {

std::recursive_mutex& LobbyClient::Lock() {
    static auto& lock = *new std::recursive_mutex;
    return lock;
}

LobbyClient::LobbyClient(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection), _remote(connection), _avatars(AvatarCache::Instance()) {
    Listen(std::make_shared<LobbyEventListener>(*this));
}

void LobbyClient::Load() {
    const Invites invites = LobbyInviteConverter::ToModelList(_remote.GetInvitesToLobby());
    _pendingInvites.Set(invites);
    BackendLobby::Users senders;
    for (const auto& invite : invites) senders.push_back(invite->Sender);
    _avatars->LoadAvatars(senders);
}

void LobbyClient::Reset() {
    std::lock_guard lock(Lock());  // a lobby that is being entered is forgotten as well
    _currentLobby.Set(nullptr);
    _pendingInvites.Set({});
    _sentInvites.Set({});
}

// --- The local player's lobby ---

LobbyClient::Lobby LobbyClient::CurrentLobby() const {
    auto lobby = _currentLobby.Get();
    if (!lobby) throw NotInLobbyException();
    return lobby;
}

bool LobbyClient::IsLobbyOwner() const {
    std::lock_guard lock(Lock());
    const auto lobby = _currentLobby.Get();
    return lobby && LocalPlayerCheck::IsLocalPlayer(*lobby->Owner());
}

template <class Call>
Engine::Task<LobbyClient::Lobby> LobbyClient::Enter(std::string lobbyId, Call call) {
    return RunAsync([=, this] {
        Lobby lobby;
        {
            std::lock_guard lock(Lock());
            if (IsInLobby()) throw AlreadyInLobbyException();
            lobby = ReadLobby(call());
            if (RemoveInvitesTo(_pendingInvites, lobbyId)) PendingInvitesChanged.Invoke();
            _currentLobby.Set(lobby);
        }
        LobbyEntered.Invoke({lobby});
        return lobby;
    });
}

Engine::Task<LobbyClient::Lobby> LobbyClient::CreateLobby(std::string name, LobbyType type,
                                                          std::int32_t maxMembers) {
    return Enter({},
                 [=, this] { return _remote.CreateLobby(name, LobbyTypeMapper::ToProto(type), maxMembers); });
}

Engine::Task<LobbyClient::Lobby> LobbyClient::JoinLobby(std::string lobbyId) {
    return Enter(lobbyId, [=, this] { return _remote.JoinLobby(lobbyId); });
}

Engine::Task<> LobbyClient::LeaveLobby() {
    return RunAsync([this] {
        Lobby left;
        {
            std::lock_guard lock(Lock());
            _remote.LeaveLobby();
            left = _currentLobby.Get();
            _currentLobby.Set(nullptr);
        }
        LobbyLeft.Invoke({left});
    });
}

// --- Invitations ---

Engine::Task<> LobbyClient::InvitePlayer(std::string playerId) {
    return RunAsync([=, this] { _remote.InvitePlayerToLobby(playerId); });
}

Engine::Task<> LobbyClient::RevokeInvite(std::string playerId) {
    return RunAsync([=, this] {
        const bool isOwn = std::ranges::any_of(
            SentInvites(), [&](const auto& invite) { return invite->Sender->Id() == playerId; });
        if (!isOwn && !IsLobbyOwner()) return;
        _remote.RevokePlayerInvitationToLobby(playerId);
        RemoveInvitesOf(_sentInvites, playerId);
        SentInvitesChanged.Invoke();
    });
}

Engine::Task<> LobbyClient::RefuseInvite(std::string lobbyId) {
    return RunAsync([=, this] {
        const bool isOpen = std::ranges::any_of(
            PendingInvites(), [&](const auto& invite) { return invite->LobbyId == lobbyId; });
        if (!isOpen) return;
        _remote.RefuseInvitationToLobby(lobbyId);
        RemoveInvitesTo(_pendingInvites, lobbyId);
        PendingInvitesChanged.Invoke();
    });
}

bool LobbyClient::RemoveInvitesTo(Guarded<Invites>& invites, const std::string& lobbyId) {
    return invites.Change([&](Invites& present) {
        return std::erase_if(present, [&](const auto& invite) { return invite->LobbyId == lobbyId; }) > 0;
    });
}

bool LobbyClient::RemoveInvitesOf(Guarded<Invites>& invites, const std::string& playerId) {
    return invites.Change([&](Invites& present) {
        return std::erase_if(present, [&](const auto& invite) { return invite->Sender->Id() == playerId; }) >
               0;
    });
}

// --- For the owner ---

template <class Call>
Engine::Task<> LobbyClient::RunAsOwner(Call call) {
    return RunAsync([=, this] {
        if (IsLobbyOwner()) call();
    });
}

Engine::Task<> LobbyClient::KickPlayer(std::string playerId) {
    return RunAsOwner([=, this] { _remote.KickPlayerFromLobby(playerId); });
}
Engine::Task<> LobbyClient::SetLobbyOwner(std::string playerId) {
    return RunAsOwner([=, this] { _remote.SetLobbyOwner(playerId); });
}
Engine::Task<> LobbyClient::SetLobbyName(std::string name) {
    return RunAsOwner([=, this] { _remote.SetLobbyName(name); });
}
Engine::Task<> LobbyClient::SetLobbyType(LobbyType type) {
    return RunAsOwner([=, this] { _remote.SetLobbyType(LobbyTypeMapper::ToProto(type)); });
}
Engine::Task<> LobbyClient::SetLobbyMaxMembers(std::int32_t maxMembers) {
    return RunAsOwner([=, this] { _remote.SetLobbyMaxMembers(maxMembers); });
}
Engine::Task<> LobbyClient::SetLobbyJoinable(bool joinable) {
    return RunAsOwner([=, this] { _remote.SetLobbyJoinable(joinable); });
}

// --- For every member ---

Engine::Task<> LobbyClient::SetLobbyData(const BackendLobby::DataMap& entries) {
    Protobuf::PropertyMap message;
    message.mutable_entries()->insert(entries.begin(), entries.end());
    return RunAsync([=, this] { _remote.SetLobbyData(message); });
}
Engine::Task<> LobbyClient::DeleteLobbyData(std::vector<std::string> keys) {
    return RunAsync([=, this] { _remote.DeleteLobbyData(keys); });
}
Engine::Task<> LobbyClient::SetLobbyGameRoom(GameRoomRecord room) {
    return RunAsync([=, this] { _remote.SetLobbyRoomGame(GameRoomConverter::ToProto(room)); });
}
Engine::Task<> LobbyClient::SendLobbyChatMessage(std::string text) {
    return RunAsync([=, this] { _remote.SendLobbyChatMsg(text); });
}

// --- Lobbies on the server ---

LobbyClient::Lobby LobbyClient::ReadLobby(const std::optional<Protobuf::Lobby>& message) const {
    if (!message) throw Engine::ArgumentNullError("the backend answered without a lobby");
    const Lobby lobby = BackendLobbyConverter::ToModel(*message);
    auto players = lobby->Members();
    for (const auto& invited : lobby->Invited()) players.push_back(invited);
    _avatars->LoadAvatars(players);
    return lobby;
}

Engine::Task<LobbyClient::Lobby> LobbyClient::GetLobby(std::string lobbyId) {
    return RunAsync([=, this] { return ReadLobby(_remote.GetLobby(lobbyId)); });
}

Engine::Task<std::vector<std::shared_ptr<BackendPlayer>>> LobbyClient::GetLobbyMembers(std::string lobbyId) {
    return RunAsync(
        [=, this] { return BackendPlayerConverter::ToModelList(_remote.GetLobbyMembers(lobbyId)); });
}

Engine::Task<std::shared_ptr<BackendPlayer>> LobbyClient::GetLobbyOwner(std::string lobbyId) {
    return RunAsync([=, this] {
        const auto owner = _remote.GetLobbyOwner(lobbyId);
        if (!owner) throw Engine::ArgumentNullError("the backend answered without the owner of a lobby");
        return BackendPlayerConverter::ToModel(*owner);
    });
}

Engine::Task<std::vector<LobbyClient::Lobby>> LobbyClient::RequestLobbyList(
    std::vector<LobbyFilter> filters) {
    return RunAsync([=, this] {
        return BackendLobbyConverter::ToModelList(
            _remote.RequestLobbyList(Protobuf::DEFAULT, LobbyFilterConverter::ToProtoList(filters)));
    });
}

}  // namespace Vornhelm::Brannic
