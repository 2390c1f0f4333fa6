// Checks every remote method and event of the backend, with its types, against a peer that inspects them.

#include <gtest/gtest.h>

#include "protocol/backend/Analytics.pb.h"
#include "protocol/backend/Chat.pb.h"
#include "protocol/backend/Clans.pb.h"
#include "protocol/backend/Common.pb.h"
#include "protocol/backend/Currencies.pb.h"
#include "protocol/backend/GameSettings.pb.h"
#include "protocol/backend/Groups.pb.h"
#include "protocol/backend/Inventory.pb.h"
#include "protocol/backend/Lobbies.pb.h"
#include "protocol/backend/Players.pb.h"
#include "protocol/backend/Relationships.pb.h"
#include "protocol/backend/Statistics.pb.h"
#include "protocol/backend/Storage.pb.h"
#include "tarnwick/backend/ScriptedPeer.h"
#include "tarnwick/backend/client/remote/AccountLinkRemoteService.h"
#include "tarnwick/backend/client/remote/AdsRemoteEventListener.h"
#include "tarnwick/backend/client/remote/AdsRemoteService.h"
#include "tarnwick/backend/client/remote/AnalyticsRemoteService.h"
#include "tarnwick/backend/client/remote/BrannicRemoteService.h"
#include "tarnwick/backend/client/remote/ChatRemoteService.h"
#include "tarnwick/backend/client/remote/ClanRemoteService.h"
#include "tarnwick/backend/client/remote/FacebookAuthRemoteService.h"
#include "tarnwick/backend/client/remote/FriendsRemoteEventListener.h"
#include "tarnwick/backend/client/remote/FriendsRemoteService.h"
#include "tarnwick/backend/client/remote/GameCenterAuthRemoteService.h"
#include "tarnwick/backend/client/remote/GameSettingsRemoteService.h"
#include "tarnwick/backend/client/remote/GoogleAuthRemoteService.h"
#include "tarnwick/backend/client/remote/GroupRemoteService.h"
#include "tarnwick/backend/client/remote/HandshakeRemoteService.h"
#include "tarnwick/backend/client/remote/InventoryRemoteService.h"
#include "tarnwick/backend/client/remote/MatchmakingRemoteEventListener.h"
#include "tarnwick/backend/client/remote/MatchmakingRemoteService.h"
#include "tarnwick/backend/client/remote/MessagesRemoteEventListener.h"
#include "tarnwick/backend/client/remote/OfferWallRemoteEventListener.h"
#include "tarnwick/backend/client/remote/PlayerRemoteService.h"
#include "tarnwick/backend/client/remote/PlayerStatsRemoteService.h"
#include "tarnwick/backend/client/remote/StorageRemoteService.h"
#include "tarnwick/backend/client/remote/TestAuthRemoteService.h"
#include "tarnwick/backend/rpc/RpcConnection.h"

using namespace Vornhelm::Brannic;
using namespace Vornhelm::Brannic::Protobuf;
using Vornhelm::RpcSupport::RpcConnection;

namespace {

using std::string;
using int32 = std::int32_t;
using int64 = std::int64_t;
using byte = std::uint8_t;
using Engine::Bytes;
template <class T>
using List = std::vector<T>;
template <class T>
using Optional = std::optional<T>;

/// Returns a different value for each seed, except for bool.
template <class T>
struct Sample {
    static T Of(int seed) {
        if constexpr (std::is_base_of_v<google::protobuf::MessageLite, T>) {
            T message;  // distinguished by a field that no message declares
            EXPECT_TRUE(message.ParseFromString(string("\xF8\x7F") + char(seed)));
            return message;
        } else if constexpr (std::is_same_v<T, string>) {
            return std::to_string(seed);
        } else if constexpr (std::is_same_v<T, Bytes>) {
            return {byte(seed), 0, 1};
        } else {
            return T(seed);
        }
    }
};
template <class T>
requires(!std::is_same_v<T, byte>) struct Sample<List<T>> {
    static List<T> Of(int seed) { return {Sample<T>::Of(seed), Sample<T>::Of(seed + 10)}; }
};
template <class T>
struct Sample<Optional<T>> {
    static Optional<T> Of(int seed) { return Sample<T>::Of(seed); }
};

template <class... Arguments>
string Wire(const Arguments&... arguments) {
    return (string() + ... + (ScriptedPeer::Encode(arguments).SerializeAsString() + "|"));
}

class CatalogueTest : public testing::Test {
  protected:
    CatalogueTest() { connection->Connect(peer.Host(), peer.Port()); }

    /// Makes a call with samples of the declared types. They must arrive in order, and the result must come
    /// back.
    template <class Result, class... Arguments, class Call>
    void CheckCall(Result (*)(Arguments...), const string& service, const string& method, Call call) {
        SCOPED_TRACE(service + "." + method);
        int seed = 1;
        const std::tuple<Arguments...> arguments{Sample<Arguments>::Of(seed++)...};
        if constexpr (std::is_void_v<Result>) {
            std::apply(call, arguments);
        } else {
            peer.Returns(method, Sample<Result>::Of(3));
            const Result result = std::apply(call, arguments);
            EXPECT_EQ(Wire(result), Wire(Sample<Result>::Of(3)));
        }
        const auto request = peer.Request(method);
        EXPECT_EQ(request.service(), service);
        string received;
        for (const auto& argument : request.arguments()) received += argument.SerializeAsString() + "|";
        EXPECT_EQ(received, std::apply(Wire<Arguments...>, arguments));
    }

    template <class Recorder>
    std::shared_ptr<Recorder> Listen() {
        auto recorder = std::make_shared<Recorder>();
        connection->RegisterListener(recorder);
        return recorder;
    }

    template <class... Parameters, class Recorder>
    void Delivers(const string& listener, const string& event, const Recorder& recorder) {
        int seed = 1;
        const std::tuple<Parameters...> parameters{Sample<Parameters>::Of(seed++)...};
        std::apply([&](const auto&... values) { peer.Push(listener, event, values...); }, parameters);
        const string expected = event + std::apply(Wire<Parameters...>, parameters);
        EXPECT_TRUE(Eventually([&] { return recorder.Last() == expected; })) << listener << "." << event;
    }

    template <class Proxy>
    class Service {
      public:
        Service(CatalogueTest& test, string name) : _test(test), _name(std::move(name)) {}

        template <class Signature, class Operation>
        void Has(const string& method, Operation operation) {
            _test.CheckCall(static_cast<Signature*>(nullptr), _name, method, [&](const auto&... arguments) {
                return (*_proxy.*operation)(arguments..., Engine::CancellationToken());
            });
        }

      private:
        CatalogueTest& _test;
        string _name;
        std::shared_ptr<Proxy> _proxy = _test.connection->Create<Proxy>();
    };

    ScriptedPeer peer;
    std::shared_ptr<RpcConnection> connection = std::make_shared<RpcConnection>();
};

/// Records the last event as its name and its values.
class Recorder {
  public:
    string Last() const {
        std::lock_guard lock(_mutex);
        return _last;
    }

  protected:
    template <class... Parameters>
    void Record(const string& event, const Parameters&... parameters) {
        std::lock_guard lock(_mutex);
        _last = event + Wire(parameters...);
    }

  private:
    mutable std::mutex _mutex;
    string _last;
};

class AdsRecorder : public AdsRemoteEventListener, public Recorder {
    void OnAdRewarded(const List<CurrencyAmount>& a, const List<InventoryItem>& b,
                      const List<InventoryItem>& c, const List<CurrencyAmount>& d) override {
        Record("onAdRewarded", a, b, c, d);
    }
};

class FriendsRecorder : public FriendsRemoteEventListener, public Recorder {
    void OnNewFriendshipRequest(const RelatedPlayer& a) override { Record("onNewFriendshipRequest", a); }
    void OnFriendAvatarChanged(const string& a, const string& b) override {
        Record("onFriendAvatarChanged", a, b);
    }
    void OnPlayerStatusChanged(const string& a, const PlayerStatus& b) override {
        Record("onPlayerStatusChanged", a, b);
    }
    void OnFriendAdded(const RelatedPlayer& a) override { Record("onFriendAdded", a); }
    void OnFriendRemoved(const string& a) override { Record("onFriendRemoved", a); }
    void OnRevokeFriendshipRequest(const string& a) override { Record("onRevokeFriendshipRequest", a); }
    void OnFriendNameChanged(const string& a, const string& b) override {
        Record("onFriendNameChanged", a, b);
    }
};

class MatchmakingRecorder : public MatchmakingRemoteEventListener, public Recorder {
    void OnLobbyDataChanged(const PropertyMap& a) override { Record("onLobbyDataChanged", a); }
    void OnNewPlayerJoinedLobby(const RelatedPlayer& a) override { Record("onNewPlayerJoinedLobby", a); }
    void OnLobbyJoinableChanged(bool a) override { Record("onLobbyJoinableChanged", a); }
    void OnLobbyRoomGameChanged(const Optional<RoomGame>& a) override { Record("onLobbyRoomGameChanged", a); }
    void OnLobbyChatMessage(const string& a, const string& b) override { Record("onLobbyChatMessage", a, b); }
    void OnNewPlayerInvitedToLobby(const string& a, const RelatedPlayer& b) override {
        Record("onNewPlayerInvitedToLobby", a, b);
    }
    void OnLobbyTypeChanged(LobbyType a) override { Record("onLobbyTypeChanged", a); }
    void OnLobbyNameChanged(const string& a) override { Record("onLobbyNameChanged", a); }
    void OnLobbyOwnerChanged(const string& a) override { Record("onLobbyOwnerChanged", a); }
    void OnPlayerKickedFromLobby(const string& a, const string& b) override {
        Record("onPlayerKickedFromLobby", a, b);
    }
    void OnLobbyMaxMembersChanged(byte a) override { Record("onLobbyMaxMembersChanged", a); }
    void OnReceivedInviteToLobby(const RelatedPlayer& a, const string& b) override {
        Record("onReceivedInviteToLobby", a, b);
    }
    void OnPlayerLeftLobby(const string& a) override { Record("onPlayerLeftLobby", a); }
    void OnLobbyGameServerChanged(const Optional<GameServer>& a) override {
        Record("onLobbyGameServerChanged", a);
    }
    void OnRevokeInviteToLobby(const string& a, const string& b) override {
        Record("onRevokeInviteToLobby", a, b);
    }
    void OnRefuseInviteToLobby(const string& a, const string& b) override {
        Record("onRefuseInviteToLobby", a, b);
    }
};

class MessagesRecorder : public MessagesRemoteEventListener, public Recorder {
    void OnMsgFromFriend(const ChatMessage& a) override { Record("onMsgFromFriend", a); }
};

class OfferWallRecorder : public OfferWallRemoteEventListener, public Recorder {
    void OnOfferWallRewarded(const List<CurrencyAmount>& a) override { Record("onOfferWallRewarded", a); }
};

}  // namespace

TEST_F(CatalogueTest, EveryRemoteMethodSendsItsDeclaredTypes) {
    Service<AccountLinkRemoteService> accountLink(*this, "AccountLinkRemoteService");
    accountLink.Has<string()>("createLinkTicket", &AccountLinkRemoteService::CreateLinkTicket);
    accountLink.Has<void(string)>("linkAccount", &AccountLinkRemoteService::LinkAccount);
    accountLink.Has<void(string, AccountType)>("unlinkAccount", &AccountLinkRemoteService::UnlinkAccount);
    accountLink.Has<Optional<Player>(string)>("getPlayerByTicket",
                                              &AccountLinkRemoteService::GetPlayerByTicket);

    Service<AdsRemoteService> ads(*this, "AdsRemoteService");
    ads.Has<void(string)>("giveAdReward", &AdsRemoteService::GiveAdReward);

    Service<AnalyticsRemoteService> analytics(*this, "AnalyticsRemoteService");
    analytics.Has<Optional<int64>()>("eventsCount", &AnalyticsRemoteService::EventsCount);
    analytics.Has<void(List<UserEvent>)>("event", &AnalyticsRemoteService::Event);

    Service<BrannicRemoteService> brannic(*this, "BrannicRemoteService");
    brannic.Has<int64()>("systemTime", &BrannicRemoteService::SystemTime);

    Service<ChatRemoteService> chat(*this, "ChatRemoteService");
    chat.Has<void(string)>("deleteFriendMsgs", &ChatRemoteService::DeleteFriendMsgs);
    chat.Has<int32()>("getUnreadChatUsersCount", &ChatRemoteService::GetUnreadChatUsersCount);
    chat.Has<List<ChatMessage>(string, int32, int32)>("getFriendMsgs", &ChatRemoteService::GetFriendMsgs);
    chat.Has<void(string)>("readFriendMsgs", &ChatRemoteService::ReadFriendMsgs);
    chat.Has<void(string, string)>("sendGroupMsg", &ChatRemoteService::SendGroupMsg);
    chat.Has<void(string, string)>("sendFriendMsg", &ChatRemoteService::SendFriendMsg);
    chat.Has<List<ChatMessage>(string, int32, int32)>("getGroupMsgs", &ChatRemoteService::GetGroupMsgs);
    chat.Has<List<ChatUser>()>("getChatUsers", &ChatRemoteService::GetChatUsers);
    chat.Has<void(string)>("readGroupMsgs", &ChatRemoteService::ReadGroupMsgs);
    chat.Has<void(string)>("deleteGroupMsgs", &ChatRemoteService::DeleteGroupMsgs);

    Service<ClanRemoteService> clan(*this, "ClanRemoteService");
    clan.Has<Optional<Clan>(string)>("getClan", &ClanRemoteService::GetClan);
    clan.Has<void(string, ClanRole)>("assignRoleToMember", &ClanRemoteService::AssignRoleToMember);
    clan.Has<void(string)>("createClan", &ClanRemoteService::CreateClan);
    clan.Has<void(string)>("sendMsgToClan", &ClanRemoteService::SendMsgToClan);
    clan.Has<List<Clan>(string)>("findClan", &ClanRemoteService::FindClan);
    clan.Has<void(string)>("requestToJoinClan", &ClanRemoteService::RequestToJoinClan);
    clan.Has<void(string)>("inviteToClan", &ClanRemoteService::InviteToClan);

    Service<FacebookAuthRemoteService> facebookAuth(*this, "FacebookAuthRemoteService");
    facebookAuth.Has<string(string, string, Platform, string)>("auth", &FacebookAuthRemoteService::Auth);

    Service<FriendsRemoteService> friends(*this, "FriendsRemoteService");
    friends.Has<RelationshipStatus(string)>("unblockFriend", &FriendsRemoteService::UnblockFriend);
    friends.Has<RelationshipStatus(string)>("ignoreFriendRequest",
                                            &FriendsRemoteService::IgnoreFriendRequest);
    friends.Has<int64(string)>("getPlayersCount", &FriendsRemoteService::GetPlayersCount);
    friends.Has<OnlineStatus(string)>("getOnlineStatus", &FriendsRemoteService::GetOnlineStatus);
    friends.Has<Optional<RelatedPlayer>(string)>("getPlayerFriendById",
                                                 &FriendsRemoteService::GetPlayerFriendById);
    friends.Has<RelationshipStatus(string)>("acceptFriendRequest",
                                            &FriendsRemoteService::AcceptFriendRequest);
    friends.Has<RelationshipStatus(string)>("blockFriend", &FriendsRemoteService::BlockFriend);
    friends.Has<List<string>(List<RelationshipStatus>)>("getPlayerFriendsIds",
                                                        &FriendsRemoteService::GetPlayerFriendsIds);
    friends.Has<Optional<Player>(string)>("getPlayerById", &FriendsRemoteService::GetPlayerById);
    friends.Has<RelationshipStatus(string)>("removeFriend", &FriendsRemoteService::RemoveFriend);
    friends.Has<int64(List<RelationshipStatus>)>("getPlayerFriendsCount",
                                                 &FriendsRemoteService::GetPlayerFriendsCount);
    friends.Has<RelationshipStatus(string)>("revokeFriendRequest",
                                            &FriendsRemoteService::RevokeFriendRequest);
    friends.Has<RelationshipStatus(string)>("sendFriendRequest", &FriendsRemoteService::SendFriendRequest);
    friends.Has<List<RelatedPlayer>(List<RelationshipStatus>, int32, int32)>(
        "getPlayerFriends", &FriendsRemoteService::GetPlayerFriends);
    friends.Has<List<RelatedPlayer>(string, int32, int32)>("searchPlayers",
                                                           &FriendsRemoteService::SearchPlayers);
    friends.Has<List<Avatar>(List<string>)>("getAvatars", &FriendsRemoteService::GetAvatars);

    Service<GameCenterAuthRemoteService> gameCenterAuth(*this, "GameCenterAuthRemoteService");
    gameCenterAuth.Has<string(string, string, Platform, string, string, string, Bytes, Bytes, int64, string)>(
        "auth", &GameCenterAuthRemoteService::Auth);

    Service<GameSettingsRemoteService> gameSettings(*this, "GameSettingsRemoteService");
    gameSettings.Has<List<StringPair>()>("getGameSettings", &GameSettingsRemoteService::GetGameSettings);

    Service<GoogleAuthRemoteService> googleAuth(*this, "GoogleAuthRemoteService");
    googleAuth.Has<string(string, string, Platform, string)>("auth", &GoogleAuthRemoteService::Auth);

    Service<GroupRemoteService> group(*this, "GroupRemoteService");
    group.Has<Optional<Group>(string)>("joinGroup", &GroupRemoteService::JoinGroup);
    group.Has<Optional<Group>(List<string>)>("createGroup", &GroupRemoteService::CreateGroup);
    group.Has<void(string)>("leaveGroup", &GroupRemoteService::LeaveGroup);

    Service<HandshakeRemoteService> handshake(*this, "HandshakeRemoteService");
    handshake.Has<void()>("logout", &HandshakeRemoteService::Logout);
    handshake.Has<void(string)>("handshake", &HandshakeRemoteService::Handshake);

    Service<InventoryRemoteService> inventory(*this, "InventoryRemoteService");
    inventory.Has<Optional<InventoryItem>(int32, int32)>("consumeInventoryItem",
                                                         &InventoryRemoteService::ConsumeInventoryItem);
    inventory.Has<List<ItemDefinition>()>("getInventoryItemDefinitions",
                                          &InventoryRemoteService::GetInventoryItemDefinitions);
    inventory.Has<List<InventoryItem>(int32, int32, int32)>("transferInventoryItems",
                                                            &InventoryRemoteService::TransferInventoryItems);
    inventory.Has<Optional<Inventory>()>("getPlayerInventory", &InventoryRemoteService::GetPlayerInventory);
    inventory.Has<Optional<InventoryChange>(string, List<CurrencyAmount>, List<int32>)>(
        "exchangeInventoryItems", &InventoryRemoteService::ExchangeInventoryItems);
    inventory.Has<List<InventoryItem>(List<int32>, List<CurrencyAmount>, Optional<int64>, List<int32>,
                                      List<CurrencyAmount>)>("tradeInventoryItems",
                                                             &InventoryRemoteService::TradeInventoryItems);
    inventory.Has<Optional<InventoryItem>(int32, int32, int32)>("sellInventoryItem",
                                                                &InventoryRemoteService::SellInventoryItem);
    inventory.Has<List<InventoryItem>(int32, int32, int32, bool)>("buyInventoryItem",
                                                                  &InventoryRemoteService::BuyInventoryItem);
    inventory.Has<void(IntMap)>("setInventoryItemFlags", &InventoryRemoteService::SetInventoryItemFlags);

    Service<MatchmakingRemoteService> matchmaking(*this, "MatchmakingRemoteService");
    matchmaking.Has<Optional<RoomGame>(string)>("getLobbyRoomGame",
                                                &MatchmakingRemoteService::GetLobbyRoomGame);
    matchmaking.Has<void()>("leaveLobby", &MatchmakingRemoteService::LeaveLobby);
    matchmaking.Has<void(LobbyType)>("setLobbyType", &MatchmakingRemoteService::SetLobbyType);
    matchmaking.Has<Optional<Lobby>(string)>("joinLobby", &MatchmakingRemoteService::JoinLobby);
    matchmaking.Has<List<Lobby>(LobbyDistanceFilter, List<LobbyFilter>)>(
        "requestLobbyList", &MatchmakingRemoteService::RequestLobbyList);
    matchmaking.Has<List<Player>(string)>("getGameServerPlayers",
                                          &MatchmakingRemoteService::GetGameServerPlayers);
    matchmaking.Has<Optional<Lobby>(string)>("getLobby", &MatchmakingRemoteService::GetLobby);
    matchmaking.Has<List<GameServer>(string, Optional<byte>, Optional<byte>, bool)>(
        "requestInternetServerList", &MatchmakingRemoteService::RequestInternetServerList);
    matchmaking.Has<Optional<GameServerDetails>(string)>("getLobbyGameServer",
                                                         &MatchmakingRemoteService::GetLobbyGameServer);
    matchmaking.Has<void(string)>("setLobbyOwner", &MatchmakingRemoteService::SetLobbyOwner);
    matchmaking.Has<List<LobbyInvite>()>("getInvitesToLobby", &MatchmakingRemoteService::GetInvitesToLobby);
    matchmaking.Has<void(string)>("refuseInvitationToLobby",
                                  &MatchmakingRemoteService::RefuseInvitationToLobby);
    matchmaking.Has<Optional<Lobby>(string, LobbyType, int32)>("createLobby",
                                                               &MatchmakingRemoteService::CreateLobby);
    matchmaking.Has<void(string)>("sendLobbyChatMsg", &MatchmakingRemoteService::SendLobbyChatMsg);
    matchmaking.Has<void(string)>("revokePlayerInvitationToLobby",
                                  &MatchmakingRemoteService::RevokePlayerInvitationToLobby);
    matchmaking.Has<Optional<GameServerDetails>(string)>("getGameServerDetails",
                                                         &MatchmakingRemoteService::GetGameServerDetails);
    matchmaking.Has<List<Player>(string)>("getLobbyMembers", &MatchmakingRemoteService::GetLobbyMembers);
    matchmaking.Has<void(string)>("setLobbyName", &MatchmakingRemoteService::SetLobbyName);
    matchmaking.Has<void(PropertyMap)>("setLobbyData", &MatchmakingRemoteService::SetLobbyData);
    matchmaking.Has<void(bool)>("setLobbyJoinable", &MatchmakingRemoteService::SetLobbyJoinable);
    matchmaking.Has<Optional<Player>(string)>("getLobbyOwner", &MatchmakingRemoteService::GetLobbyOwner);
    matchmaking.Has<void(RoomGame)>("setLobbyRoomGame", &MatchmakingRemoteService::SetLobbyRoomGame);
    matchmaking.Has<void(int32)>("setLobbyMaxMembers", &MatchmakingRemoteService::SetLobbyMaxMembers);
    matchmaking.Has<void(string)>("invitePlayerToLobby", &MatchmakingRemoteService::InvitePlayerToLobby);
    matchmaking.Has<void(string)>("kickPlayerFromLobby", &MatchmakingRemoteService::KickPlayerFromLobby);
    matchmaking.Has<void(string)>("setLobbyGameServer", &MatchmakingRemoteService::SetLobbyGameServer);
    matchmaking.Has<void(List<string>)>("deleteLobbyData", &MatchmakingRemoteService::DeleteLobbyData);

    Service<PlayerRemoteService> player(*this, "PlayerRemoteService");
    player.Has<Optional<Player>()>("getPlayer", &PlayerRemoteService::GetPlayer);
    player.Has<void(string)>("setPlayerName", &PlayerRemoteService::SetPlayerName);
    player.Has<void(string)>("setPlayerFirebaseToken", &PlayerRemoteService::SetPlayerFirebaseToken);
    player.Has<string(Bytes)>("setPlayerAvatar", &PlayerRemoteService::SetPlayerAvatar);
    player.Has<void()>("setAwayStatus", &PlayerRemoteService::SetAwayStatus);
    player.Has<void()>("setOnlineStatus", &PlayerRemoteService::SetOnlineStatus);

    Service<PlayerStatsRemoteService> playerStats(*this, "PlayerStatsRemoteService");
    playerStats.Has<List<Stat>(Optional<int32>)>("getGlobalStats", &PlayerStatsRemoteService::GetGlobalStats);
    playerStats.Has<void()>("resetAllStats", &PlayerStatsRemoteService::ResetAllStats);
    playerStats.Has<int32()>("getNumberOfCurrentPlayers",
                             &PlayerStatsRemoteService::GetNumberOfCurrentPlayers);
    playerStats.Has<Optional<PlayerStats>()>("getStats", &PlayerStatsRemoteService::GetStats);
    playerStats.Has<void(List<StatUpdate>, List<AchievementUpdate>)>("storeStats",
                                                                     &PlayerStatsRemoteService::StoreStats);
    playerStats.Has<Optional<PlayerStats>(string)>("getPlayerStats",
                                                   &PlayerStatsRemoteService::GetPlayerStats);

    Service<StorageRemoteService> storage(*this, "StorageRemoteService");
    storage.Has<void(string, Bytes)>("writeFile", &StorageRemoteService::WriteFile);
    storage.Has<List<StorageFile>()>("readAllFiles", &StorageRemoteService::ReadAllFiles);
    storage.Has<void(string)>("deleteFile", &StorageRemoteService::DeleteFile);
    storage.Has<Bytes(string)>("readFile", &StorageRemoteService::ReadFile);

    Service<TestAuthRemoteService> testAuth(*this, "TestAuthRemoteService");
    testAuth.Has<string(string, string, Platform, string)>("auth", &TestAuthRemoteService::Auth);
}

TEST_F(CatalogueTest, EveryEventReachesItsOperation) {
    const auto ads = Listen<AdsRecorder>();
    Delivers<List<CurrencyAmount>, List<InventoryItem>, List<InventoryItem>, List<CurrencyAmount>>(
        "AdsRemoteEventListener", "onAdRewarded", *ads);

    const auto friends = Listen<FriendsRecorder>();
    Delivers<RelatedPlayer>("FriendsRemoteEventListener", "onNewFriendshipRequest", *friends);
    Delivers<string, string>("FriendsRemoteEventListener", "onFriendAvatarChanged", *friends);
    Delivers<string, PlayerStatus>("FriendsRemoteEventListener", "onPlayerStatusChanged", *friends);
    Delivers<RelatedPlayer>("FriendsRemoteEventListener", "onFriendAdded", *friends);
    Delivers<string>("FriendsRemoteEventListener", "onFriendRemoved", *friends);
    Delivers<string>("FriendsRemoteEventListener", "onRevokeFriendshipRequest", *friends);
    Delivers<string, string>("FriendsRemoteEventListener", "onFriendNameChanged", *friends);

    const auto matchmaking = Listen<MatchmakingRecorder>();
    Delivers<PropertyMap>("MatchmakingRemoteEventListener", "onLobbyDataChanged", *matchmaking);
    Delivers<RelatedPlayer>("MatchmakingRemoteEventListener", "onNewPlayerJoinedLobby", *matchmaking);
    Delivers<bool>("MatchmakingRemoteEventListener", "onLobbyJoinableChanged", *matchmaking);
    Delivers<RoomGame>("MatchmakingRemoteEventListener", "onLobbyRoomGameChanged", *matchmaking);
    Delivers<string, string>("MatchmakingRemoteEventListener", "onLobbyChatMessage", *matchmaking);
    Delivers<string, RelatedPlayer>("MatchmakingRemoteEventListener", "onNewPlayerInvitedToLobby",
                                    *matchmaking);
    Delivers<LobbyType>("MatchmakingRemoteEventListener", "onLobbyTypeChanged", *matchmaking);
    Delivers<string>("MatchmakingRemoteEventListener", "onLobbyNameChanged", *matchmaking);
    Delivers<string>("MatchmakingRemoteEventListener", "onLobbyOwnerChanged", *matchmaking);
    Delivers<string, string>("MatchmakingRemoteEventListener", "onPlayerKickedFromLobby", *matchmaking);
    Delivers<byte>("MatchmakingRemoteEventListener", "onLobbyMaxMembersChanged", *matchmaking);
    Delivers<RelatedPlayer, string>("MatchmakingRemoteEventListener", "onReceivedInviteToLobby",
                                    *matchmaking);
    Delivers<string>("MatchmakingRemoteEventListener", "onPlayerLeftLobby", *matchmaking);
    Delivers<GameServer>("MatchmakingRemoteEventListener", "onLobbyGameServerChanged", *matchmaking);
    Delivers<string, string>("MatchmakingRemoteEventListener", "onRevokeInviteToLobby", *matchmaking);
    Delivers<string, string>("MatchmakingRemoteEventListener", "onRefuseInviteToLobby", *matchmaking);

    const auto messages = Listen<MessagesRecorder>();
    Delivers<ChatMessage>("MessagesRemoteEventListener", "onMsgFromFriend", *messages);

    const auto offerWall = Listen<OfferWallRecorder>();
    Delivers<List<CurrencyAmount>>("OfferWallRemoteEventListener", "onOfferWallRewarded", *offerWall);
}
