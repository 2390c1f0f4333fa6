#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "servers/store/Store.h"

namespace Vornhelm::RpcSupport::Protobuf {
class RpcRequest;
class RpcResponse;
}  // namespace Vornhelm::RpcSupport::Protobuf

namespace Servers {

namespace Protobuf = Vornhelm::Brannic::Protobuf;
template <class Owner>
class MethodTable;

/// What the backend does for one client. The private methods under the headings answer one remote method
/// each. The game's proxies in tarnwick/backend/client/remote/ describe the arguments and results.
class BackendClient {
  public:
    /// `network` is where the client connects from: see NetworkOf.
    explicit BackendClient(Store& store, std::string network = {})
        : _store(store), _network(std::move(network)) {}

    /// 0 before the handshake.
    AccountId GetAccount() const { return _account; }
    int RefusedLogins() const { return _refusedLogins; }

    Vornhelm::RpcSupport::Protobuf::RpcResponse Answer(
        const Vornhelm::RpcSupport::Protobuf::RpcRequest& request);

  private:
    template <class T>
    using List = std::vector<T>;
    using string = std::string;
    using int32 = std::int32_t;

    static const MethodTable<BackendClient>& Methods();

    // Signing in.
    string Authenticate(string gameId, string gameVersion, Protobuf::Platform platform, string login);
    void Handshake(string token);

    // Players and friends.
    Protobuf::Player GetPlayer();
    List<Protobuf::RelatedPlayer> GetPlayerFriends(List<Protobuf::RelationshipStatus> statuses, int32 offset,
                                                   int32 count);
    List<string> GetPlayerFriendsIds(List<Protobuf::RelationshipStatus> statuses);
    std::optional<Protobuf::RelatedPlayer> GetPlayerFriendById(string playerId);
    List<Protobuf::Avatar> GetAvatars(List<string> ids);
    Protobuf::RelationshipStatus IgnoreFriendRequest(string playerId);
    Protobuf::RelationshipStatus BlockFriend(string playerId);
    Protobuf::RelationshipStatus UnblockFriend(string playerId);

    // Statistics, items and files.
    Protobuf::PlayerStats GetStats();
    void StoreStats(List<Protobuf::StatUpdate> stats, List<Protobuf::AchievementUpdate> achievements);
    List<Protobuf::ItemDefinition> GetInventoryItemDefinitions();
    Protobuf::Inventory GetPlayerInventory();
    Protobuf::InventoryChange ExchangeInventoryItems(string exchange,
                                                     List<Protobuf::CurrencyAmount> currencies,
                                                     List<int32> items);
    List<Protobuf::StorageFile> ReadAllFiles();
    void WriteFile(string name, Engine::Bytes data);

    // Provided by the player service instead, or not at all yet.
    List<Protobuf::LobbyInvite> GetInvitesToLobby();
    List<Protobuf::ChatUser> GetChatUsers();
    int32 GetUnreadChatUsersCount();
    List<Protobuf::StringPair> GetGameSettings();
    void TakeUserEvents(List<Protobuf::UserEvent> events);

    Protobuf::RelatedPlayer Describe(const Account& account) const;

    Store& _store;
    const std::string _network;
    AccountId _account = 0;
    int _refusedLogins = 0;
};

}  // namespace Servers
