#include "tarnwick/backend/client/services/LobbyEventListener.h"

#include <algorithm>
#include <chrono>

#include "engine/system/DateTime.h"
#include "tarnwick/backend/client/models/Converters.h"
#include "tarnwick/backend/client/services/AvatarCache.h"
#include "tarnwick/backend/client/services/LocalPlayerCheck.h"

namespace Vornhelm::Brannic {

namespace {

/// The local time, in milliseconds since the year 1.
std::int64_t ChatLineTime() {
    using namespace std::chrono;
    const auto now = Engine::DateTime::LocalNow();
    const auto date = [](int y, int m, int d) {
        return sys_days(year(y) / month(unsigned(m)) / day(unsigned(d)));
    };
    const auto time = date(now.year, now.month, now.day) - date(1, 1, 1) + hours(now.hour) +
                      minutes(now.minute) + seconds(now.second) + milliseconds(now.millisecond);
    return time.count();
}

}  // namespace

template <class Arguments, class Change>
void LobbyEventListener::Apply(const ServiceEvent<Arguments>& event, Change change) {
    std::unique_lock lock(LobbyClient::Lock());
    const Arguments arguments = change();
    lock.unlock();
    event.Invoke(arguments);
}

LobbyEventListener::User LobbyEventListener::ReadUser(const Protobuf::RelatedPlayer& message) const {
    User user = BackendUserConverter::ToModel(message);
    _client._avatars->LoadAvatar(user);
    return user;
}

// --- Members ---

void LobbyEventListener::OnNewPlayerJoinedLobby(const Protobuf::RelatedPlayer& player) {
    Apply(_client.MemberJoined, [&] {
        const User user = ReadUser(player);
        if (LobbyClient::RemoveInvitesOf(_client._sentInvites, user->Id()))
            _client.SentInvitesChanged.Invoke();
        const auto lobby = _client.CurrentLobby();
        lobby->AddMember(user);
        lobby->RemoveInvited(*user);
        return LobbyMemberJoinedEventArgs{user};
    });
}

void LobbyEventListener::OnPlayerLeftLobby(const std::string& playerId) {
    Apply(_client.MemberLeft, [&] {
        const auto lobby = _client.CurrentLobby();
        const User user = lobby->FindMember(playerId);
        lobby->RemoveMember(*user);
        if (LocalPlayerCheck::IsLocalPlayer(playerId)) _client._currentLobby.Set(nullptr);
        return LobbyMemberLeftEventArgs{user};
    });
}

void LobbyEventListener::OnPlayerKickedFromLobby(const std::string& kickerId, const std::string& kickedId) {
    Apply(_client.MemberKicked, [&] {
        const auto lobby = _client.CurrentLobby();
        const User kicker = lobby->FindMember(kickerId);
        const User kicked = lobby->FindMember(kickedId);
        lobby->RemoveMember(*kicked);
        if (LocalPlayerCheck::IsLocalPlayer(*kicked)) {
            _client._currentLobby.Set(nullptr);
            _client._sentInvites.Set({});
        }
        return LobbyMemberKickedEventArgs{kicker, kicked};
    });
}

void LobbyEventListener::OnLobbyOwnerChanged(const std::string& ownerId) {
    Apply(_client.OwnerChanged, [&] {
        const auto lobby = _client.CurrentLobby();
        lobby->SetOwner(ownerId);
        return LobbyOwnerEventArgs{lobby->Owner()};
    });
}

// --- Invitations ---

void LobbyEventListener::OnNewPlayerInvitedToLobby(const std::string& inviterId,
                                                   const Protobuf::RelatedPlayer& invitee) {
    Apply(_client.PlayerInvited, [&] {
        const auto lobby = _client.CurrentLobby();
        const User inviter = lobby->FindMember(inviterId);
        _client._avatars->LoadAvatar(inviter);
        const User invited = ReadUser(invitee);
        const bool isKnown = std::ranges::any_of(
            _client.SentInvites(), [&](const auto& invite) { return invite->Sender->Id() == invited->Id(); });
        if (!isKnown && LocalPlayerCheck::IsLocalPlayer(*inviter)) {
            _client._sentInvites.Change([&](auto& invites) {
                invites.push_back(
                    std::make_shared<LobbyInvite>(lobby->Id(), invited, Engine::DateTime::Now()));
            });
            _client.SentInvitesChanged.Invoke();
        }
        lobby->AddInvited(invited);
        return LobbyPlayerInvitedEventArgs{inviter, invited};
    });
}

void LobbyEventListener::OnReceivedInviteToLobby(const Protobuf::RelatedPlayer& inviter,
                                                 const std::string& lobbyId) {
    Apply(_client.InviteReceived, [&] {
        const auto invite = std::make_shared<LobbyInvite>(lobbyId, BackendUserConverter::ToModel(inviter),
                                                          Engine::DateTime::Now());
        _client._avatars->LoadAvatar(invite->Sender);
        LobbyClient::RemoveInvitesTo(_client._pendingInvites, lobbyId);
        _client._pendingInvites.Change([&](auto& invites) { invites.push_back(invite); });
        _client.PendingInvitesChanged.Invoke();
        return LobbyInviteEventArgs{invite};
    });
}

void LobbyEventListener::OnRevokeInviteToLobby(const std::string& revokerId, const std::string& playerId) {
    std::lock_guard lock(LobbyClient::Lock());
    if (LocalPlayerCheck::IsLocalPlayer(playerId)) {
        LobbyClient::RemoveInvitesOf(_client._pendingInvites, revokerId);
        _client.PendingInvitesChanged.Invoke();
        return;
    }
    Apply(_client.InviteRevoked, [&] {
        const auto lobby = _client.CurrentLobby();
        const User revoker = lobby->FindMember(revokerId);
        const User invitee = lobby->FindInvited(playerId);
        lobby->RemoveInvited(*invitee);
        return LobbyInviteRevokedEventArgs{revoker, invitee};
    });
}

void LobbyEventListener::OnRefuseInviteToLobby(const std::string& inviterId, const std::string& playerId) {
    Apply(_client.InviteRefused, [&] {
        const auto lobby = _client.CurrentLobby();
        const User inviter = lobby->FindMember(inviterId);
        const User invitee = lobby->FindInvited(playerId);
        lobby->RemoveInvited(*invitee);
        LobbyClient::RemoveInvitesOf(_client._sentInvites, playerId);
        _client.SentInvitesChanged.Invoke();
        return LobbyInviteRefusedEventArgs{inviter, invitee};
    });
}

// --- Settings, game and chat. The server does not name the lobby, because it means the current one. ---

void LobbyEventListener::OnLobbyDataChanged(const Protobuf::PropertyMap& changes) {
    Apply(_client.DataChanged, [&] {
        const auto lobby = _client.CurrentLobby();
        auto data = lobby->Data();
        for (const auto& [key, value] : changes.entries()) {
            if (value.empty()) {
                data.erase(key);
            } else {
                data[key] = value;
            }
        }
        lobby->SetData(std::move(data));
        return LobbyDataEventArgs{{changes.entries().begin(), changes.entries().end()}};
    });
}

void LobbyEventListener::OnLobbyNameChanged(const std::string& name) {
    Apply(_client.NameChanged, [&] {
        _client.CurrentLobby()->SetName(name);
        return LobbyNameEventArgs{name};
    });
}

void LobbyEventListener::OnLobbyTypeChanged(Protobuf::LobbyType type) {
    Apply(_client.TypeChanged, [&] {
        const LobbyType changed = LobbyTypeMapper::ToModel(type);
        _client.CurrentLobby()->SetType(changed);
        return LobbyTypeEventArgs{changed};
    });
}

void LobbyEventListener::OnLobbyJoinableChanged(bool joinable) {
    Apply(_client.JoinableChanged, [&] {
        _client.CurrentLobby()->SetJoinable(joinable);
        return LobbyJoinableEventArgs{joinable};
    });
}

void LobbyEventListener::OnLobbyMaxMembersChanged(std::uint8_t maxMembers) {
    Apply(_client.MaxMembersChanged, [&] {
        _client.CurrentLobby()->SetMaxMembers(maxMembers);
        return LobbyMaxMembersEventArgs{maxMembers};
    });
}

void LobbyEventListener::OnLobbyGameServerChanged(const std::optional<Protobuf::GameServer>& server) {
    Apply(_client.GameServerChanged, [&] {
        const auto record = server ? GameServerConverter::ToModel(*server) : nullptr;
        _client.CurrentLobby()->SetGameServer(record);
        return LobbyGameServerEventArgs{record};
    });
}

void LobbyEventListener::OnLobbyRoomGameChanged(const std::optional<Protobuf::RoomGame>& game) {
    Apply(_client.GameRoomChanged, [&] {
        const auto room = game ? GameRoomConverter::ToModel(*game) : nullptr;
        _client.CurrentLobby()->SetGameRoom(room);
        return GameRoomEventArgs{room};
    });
}

void LobbyEventListener::OnLobbyChatMessage(const std::string& senderId, const std::string& message) {
    Apply(_client.ChatMessageReceived, [&] {
        return LobbyChatMessageEventArgs{{senderId, message, ChatLineTime()}};
    });
}

}  // namespace Vornhelm::Brannic
