#include "tarnwick/backend/client/services/FriendsClient.h"

#include <limits>

#include "tarnwick/backend/client/models/Converters.h"
#include "tarnwick/backend/client/remote/FriendsRemoteEventListener.h"
#include "tarnwick/backend/client/services/AvatarCache.h"

namespace Vornhelm::Brannic {

/// Applies the server's events to the friends and requests. Its operations run on the event thread, and may
/// wait for a picture.
class FriendsClient::FriendsEventListener : public FriendsRemoteEventListener {
  public:
    explicit FriendsEventListener(FriendsClient& client) : _client(client) {}

    void OnNewFriendshipRequest(const Protobuf::RelatedPlayer& player) override {
        const User user = ReadUser(player);
        _client.AddPendingRequest(user->Id());
        _client.FriendRequestReceived.Invoke(user);
    }

    void OnRevokeFriendshipRequest(const std::string& playerId) override {
        _client.FriendRequestRevoked.Invoke(playerId);
        _client.RemovePendingRequest(playerId);
    }

    void OnFriendAdded(const Protobuf::RelatedPlayer& player) override {
        const User user = ReadUser(player);
        _client._friendsById.Change([&](auto& friends) { friends.try_emplace(user->Id(), user); });
        _client.FriendAdded.Invoke(user);
    }

    void OnFriendRemoved(const std::string& playerId) override {
        const User user = _client.GetCachedFriend(playerId);
        if (!user) throw Engine::KeyNotFoundError("player " + playerId + " is not a friend");
        _client.FriendRemoved.Invoke(user);
        _client._friendsById.Change([&](auto& friends) { friends.erase(playerId); });
    }

    void OnFriendNameChanged(const std::string& playerId, const std::string& name) override {
        const User user = _client.GetCachedFriend(playerId);
        if (!user) return;
        user->SetName(name);
        _client.FriendNameChanged.Invoke({playerId, name});
        _client.FriendChanged.Invoke(user);
    }

    void OnFriendAvatarChanged(const std::string& playerId, const std::string& avatarId) override {
        const User user = _client.GetCachedFriend(playerId);
        if (!user) return;
        user->SetAvatarId(avatarId);
        _client._avatars->LoadAndStoreAvatar(user);
        _client.FriendAvatarChanged.Invoke({playerId, avatarId});
        _client.FriendChanged.Invoke(user);
    }

    void OnPlayerStatusChanged(const std::string& playerId, const Protobuf::PlayerStatus& status) override {
        const User user = _client.GetCachedFriend(playerId);
        if (!user) return;
        user->SetStatus(PlayerStatusConverter::ToModel(status));
        _client.FriendStatusChanged.Invoke({PlayerStatusConverter::ToModel(status), user});
        _client.FriendChanged.Invoke(user);
    }

  private:
    User ReadUser(const Protobuf::RelatedPlayer& player) const {
        User user = BackendUserConverter::ToModel(player);
        _client._avatars->LoadAvatar(user);
        return user;
    }

    FriendsClient& _client;
};

FriendsClient::FriendsClient(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection), _remote(connection), _avatars(AvatarCache::Instance()) {
    Listen(std::make_shared<FriendsEventListener>(*this));
}

void FriendsClient::Load() {
    const auto requests = _remote.GetPlayerFriendsIds({Protobuf::RequestInitiator});
    _pendingRequestIds.Set(std::set(requests.begin(), requests.end()));

    std::map<std::string, User> friends;
    for (const auto& player :
         _remote.GetPlayerFriends({Protobuf::Friend}, 0, std::numeric_limits<std::int32_t>::max())) {
        const User user = BackendUserConverter::ToModel(player);
        friends.try_emplace(user->Id(), user);
    }
    _friendsById.Set(std::move(friends));
    _avatars->LoadAndStoreAvatars(GetFriends());
}

// --- What is known without asking the server ---

FriendsClient::Users FriendsClient::GetFriends() const {
    Users users;
    for (const auto& [id, user] : _friendsById.Get()) users.push_back(user);
    return users;
}

FriendsClient::User FriendsClient::GetCachedFriend(const std::string& playerId) const {
    return _friendsById.Read([&](const auto& friends) {
        const auto found = friends.find(playerId);
        return found == friends.end() ? nullptr : found->second;
    });
}

std::int32_t FriendsClient::GetFriendRequestCount() const {
    return _pendingRequestIds.Read([](const auto& ids) {
        if (!ids) throw Engine::InvalidOperationError("the friend requests have not been loaded");
        return std::int32_t(ids->size());
    });
}

// --- Requests to the server ---

Engine::Task<FriendsClient::Users> FriendsClient::GetRelationships(std::vector<RelationshipStatus> statuses,
                                                                   std::int32_t offset, std::int32_t count) {
    return RunAsync([=, this] {
        Users users = BackendUserConverter::ToModelList(
            _remote.GetPlayerFriends(RelationshipStatusMapper::ToProtoArray(statuses), offset, count));
        _avatars->LoadAvatars(users);
        return users;
    });
}

Engine::Task<std::int64_t> FriendsClient::GetRelationshipCount(std::vector<RelationshipStatus> statuses) {
    return RunAsync([=, this] {
        return _remote.GetPlayerFriendsCount(RelationshipStatusMapper::ToProtoArray(statuses));
    });
}

Engine::Task<FriendsClient::Users> FriendsClient::SearchPlayers(std::string text, std::int32_t offset,
                                                                std::int32_t count) {
    return RunAsync([=, this] {
        Users users = BackendUserConverter::ToModelList(_remote.SearchPlayers(text, offset, count));
        _avatars->LoadAvatars(users);
        return users;
    });
}

Engine::Task<std::int64_t> FriendsClient::GetPlayersCount(std::string text) {
    return RunAsync([=, this] { return _remote.GetPlayersCount(text); });
}

Engine::Task<FriendsClient::User> FriendsClient::GetFriendById(std::string playerId) {
    return RunAsync([=, this] {
        const auto player = _remote.GetPlayerFriendById(playerId);
        if (!player) throw Engine::ArgumentNullError("the backend knows no player " + playerId);
        return BackendUserConverter::ToModel(*player);
    });
}

// --- Changing a relationship ---

Engine::Task<> FriendsClient::Change(User user, RelationshipCall call,
                                     std::function<void(const User&)> then) {
    if (!user) throw Engine::ArgumentNullError("user");
    return RunAsync([=, this] {
        user->SetRelationship(RelationshipStatusMapper::ToModel((_remote.*call)(user->Id(), {})));
        if (then) then(user);
    });
}

Engine::Task<> FriendsClient::SendFriendRequest(std::string playerId) {
    return RunAsync([=, this] { _remote.SendFriendRequest(playerId); });
}
Engine::Task<> FriendsClient::SendFriendRequest(User user) {
    return Change(std::move(user), &FriendsRemoteService::SendFriendRequest);
}
Engine::Task<> FriendsClient::RevokeFriendRequest(User user) {
    return Change(std::move(user), &FriendsRemoteService::RevokeFriendRequest);
}
Engine::Task<> FriendsClient::AcceptFriendRequest(User user) {
    return Change(std::move(user), &FriendsRemoteService::AcceptFriendRequest, [this](const User& accepted) {
        AddCachedFriend(accepted);
        RemovePendingRequest(accepted->Id());
    });
}
Engine::Task<> FriendsClient::IgnoreFriendRequest(User user) {
    return Change(std::move(user), &FriendsRemoteService::IgnoreFriendRequest,
                  [this](const User& ignored) { RemovePendingRequest(ignored->Id()); });
}
Engine::Task<> FriendsClient::BlockFriend(User user) {
    return Change(std::move(user), &FriendsRemoteService::BlockFriend, [this](const User& blocked) {
        RemoveCachedFriend(blocked);
        RemovePendingRequest(blocked->Id());
    });
}
Engine::Task<> FriendsClient::UnblockFriend(User user) {
    return Change(std::move(user), &FriendsRemoteService::UnblockFriend);
}
Engine::Task<> FriendsClient::RemoveFriend(User user) {
    return Change(std::move(user), &FriendsRemoteService::RemoveFriend,
                  [this](const User& removed) { RemoveCachedFriend(removed); });
}

// --- The caches ---

void FriendsClient::AddCachedFriend(const User& user) {
    const bool isNew =
        _friendsById.Change([&](auto& friends) { return friends.try_emplace(user->Id(), user).second; });
    if (isNew) FriendAdded.Invoke(user);
}

void FriendsClient::RemoveCachedFriend(const User& user) {
    const bool wasThere = _friendsById.Change([&](auto& friends) { return friends.erase(user->Id()) > 0; });
    if (wasThere) FriendRemoved.Invoke(user);
}

void FriendsClient::AddPendingRequest(const std::string& playerId) {
    ChangePendingRequests([&](auto& ids) { return ids.insert(playerId).second; });
}

void FriendsClient::RemovePendingRequest(const std::string& playerId) {
    ChangePendingRequests([&](auto& ids) { return ids.erase(playerId) > 0; });
}

void FriendsClient::ChangePendingRequests(const std::function<bool(std::set<std::string>&)>& change) {
    std::int32_t count = 0;
    const bool hasChanged = _pendingRequestIds.Change([&](auto& ids) {
        if (!ids) throw Engine::InvalidOperationError("the friend requests have not been loaded");
        const bool changed = change(*ids);
        count = std::int32_t(ids->size());
        return changed;
    });
    if (hasChanged) FriendRequestCountChanged.Invoke({count});
}

}  // namespace Vornhelm::Brannic
