#include "servers/backend/BackendClient.h"

#include <algorithm>
#include <array>
#include <atomic>

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "protocol/backend/Analytics.pb.h"
#include "protocol/backend/Chat.pb.h"
#include "protocol/backend/GameSettings.pb.h"
#include "protocol/backend/Inventory.pb.h"
#include "protocol/backend/Lobbies.pb.h"
#include "protocol/backend/Statistics.pb.h"
#include "protocol/backend/Storage.pb.h"
#include "realtime/sharing/ViolationLog.h"
#include "servers/backend/MethodTable.h"
#include "servers/store/ItemCatalogue.h"

namespace Servers {

namespace {

namespace Rpc = Vornhelm::RpcSupport::Protobuf;

/// The error codes of calls that are refused or fail.
enum Code {
    BadArguments = 400,
    NotSignedIn = 401,
    Failed = 500,
    LoginRefused = 2201,
    UnknownSession = 2203,
    UnknownStat = 3301,
    UnknownExchange = 3401,
    ExchangeRefused = 3402,
    FileRefused = 8001,
};

constexpr const char* StatNames[] = {"level", "experience"};

/// Each exchange gives the next medal. All but the first take the previous one.
constexpr std::array VeteranMedals{105, 106, 107, 108};
/// The experience at which the highest level of assets/Settings/ProfileSettings.yaml begins.
constexpr int HighestLevelExperience = 74'100;

/// The most that the game requests at once; up to 64 KB each.
constexpr size_t MaxPicturesAtOnce = 16;

AccountId ReadId(const std::string& playerId) {
    return Engine::TryParse<AccountId>(playerId).value_or(0);
}

std::vector<Relation> ReadRelations(const std::vector<Protobuf::RelationshipStatus>& statuses) {
    std::vector<Relation> relations;
    for (const auto status : statuses) relations.push_back(Relation(status));
    return relations;
}

void AddAmount(google::protobuf::RepeatedPtrField<Protobuf::CurrencyAmount>* amounts, Currency currency,
               int amount) {
    Protobuf::CurrencyAmount* added = amounts->Add();
    added->set_currencyid(int(currency));
    added->set_amount(amount);
}

void WriteItem(const Item& item, Protobuf::InventoryItem* target) {
    target->set_id(item.id);
    target->set_definitionid(item.definition);
    target->set_quantity(1);
    target->set_flags(int(item.state));
}

}  // namespace

const MethodTable<BackendClient>& BackendClient::Methods() {
    static const MethodTable<BackendClient>& table = *[] {
        using C = BackendClient;
        auto* made = new MethodTable<BackendClient>;
        made->Add("TestAuthRemoteService", "auth", &C::Authenticate);
        made->Add("HandshakeRemoteService", "handshake", &C::Handshake);
        made->Add("PlayerRemoteService", "getPlayer", &C::GetPlayer);
        made->Add("FriendsRemoteService", "getPlayerFriends", &C::GetPlayerFriends);
        made->Add("FriendsRemoteService", "getPlayerFriendsIds", &C::GetPlayerFriendsIds);
        made->Add("FriendsRemoteService", "getPlayerFriendById", &C::GetPlayerFriendById);
        made->Add("FriendsRemoteService", "getAvatars", &C::GetAvatars);
        made->Add("FriendsRemoteService", "ignoreFriendRequest", &C::IgnoreFriendRequest);
        made->Add("FriendsRemoteService", "blockFriend", &C::BlockFriend);
        made->Add("FriendsRemoteService", "unblockFriend", &C::UnblockFriend);
        made->Add("PlayerStatsRemoteService", "getStats", &C::GetStats);
        made->Add("PlayerStatsRemoteService", "storeStats", &C::StoreStats);
        made->Add("InventoryRemoteService", "getInventoryItemDefinitions", &C::GetInventoryItemDefinitions);
        made->Add("InventoryRemoteService", "getPlayerInventory", &C::GetPlayerInventory);
        made->Add("InventoryRemoteService", "exchangeInventoryItems", &C::ExchangeInventoryItems);
        made->Add("StorageRemoteService", "readAllFiles", &C::ReadAllFiles);
        made->Add("StorageRemoteService", "writeFile", &C::WriteFile);
        made->Add("MatchmakingRemoteService", "getInvitesToLobby", &C::GetInvitesToLobby);
        made->Add("ChatRemoteService", "getChatUsers", &C::GetChatUsers);
        made->Add("ChatRemoteService", "getUnreadChatUsersCount", &C::GetUnreadChatUsersCount);
        made->Add("GameSettingsRemoteService", "getGameSettings", &C::GetGameSettings);
        made->Add("AnalyticsRemoteService", "event", &C::TakeUserEvents);
        return made;
    }();
    return table;
}

Rpc::RpcResponse BackendClient::Answer(const Rpc::RpcRequest& request) {
    static std::atomic<std::int64_t> reports = 0;
    Rpc::RpcResponse response;
    response.set_id(request.id());
    const auto refuse = [&](int code) {
        response.mutable_error()->set_id(++reports);
        response.mutable_error()->set_code(code);
    };
    try {
        const bool isOpen = request.method() == "auth" || request.method() == "handshake";
        if (!isOpen && !_account) throw RefusedCall(NotSignedIn);
        *response.mutable_result() = Methods().Call(*this, request);
        _store.Flush();
    } catch (const RefusedCall& refusal) {
        refuse(refusal.Code());
    } catch (...) {
        Engine::Journal::Record(std::current_exception(), request.service() + "." + request.method());
        refuse(Failed);
    }
    return response;
}

// --- Signing in ---

std::string BackendClient::Authenticate(string, string, Protobuf::Platform, string login) {
    try {
        const auto account = _store.Accounts().SignIn(login, _network);
        if (account) return _store.Accounts().OpenSession(*account);
    } catch (const TooManyAccountsError& error) {
        Realtime::LogViolation(error.Message());
    } catch (const TooManyPasswordsError&) {
        // The player service tells the player.
    }
    ++_refusedLogins;
    throw RefusedCall(LoginRefused);
}

void BackendClient::Handshake(string token) {
    const auto account = _store.Accounts().FindSession(token);
    if (!account) throw RefusedCall(UnknownSession);
    _account = *account;
}

// --- Players and friends ---

Protobuf::RelatedPlayer BackendClient::Describe(const Account& account) const {
    const Relation relation = _store.Relations().Get(_account, account.id);
    const bool isClose = relation == Relation::Friend || account.id == _account;
    const Presence::State state = _store.Players().Get(account.id);

    Protobuf::RelatedPlayer described;
    described.set_relationshipstatus(Protobuf::RelationshipStatus(relation));
    Protobuf::Player& player = *described.mutable_player();
    player.set_id(std::to_string(account.id));
    player.set_uid(player.id());
    player.set_name(account.name);
    player.set_avatarid(account.avatar);
    Protobuf::PlayerStatus& status = *player.mutable_playerstatus();
    const bool isOnline = state.isOnline || account.id == _account;
    status.set_onlinestatus(isOnline ? Protobuf::StateOnline : Protobuf::StateOffline);
    if (isClose && (!state.lobby.empty() || !state.match.empty())) {
        Protobuf::PlayInGame& game = *status.mutable_playingame();
        game.set_lobbyid(state.lobby);
        if (const size_t end = state.match.find('%'); end != string::npos) {
            game.mutable_roomgame()->set_region(state.match.substr(0, end));
            game.mutable_roomgame()->set_roomname(state.match.substr(end + 1));
        }
    }
    return described;
}

Protobuf::Player BackendClient::GetPlayer() {
    return Describe(_store.Accounts().Find(_account).value()).player();
}

std::vector<Protobuf::RelatedPlayer> BackendClient::GetPlayerFriends(
    List<Protobuf::RelationshipStatus> statuses, int32 offset, int32 count) {
    if (offset < 0 || count < 0) throw RefusedCall(BadArguments);
    List<Protobuf::RelatedPlayer> players;
    for (const AccountId other : _store.Relations().Of(_account, ReadRelations(statuses))) {
        if (offset-- > 0) continue;
        if (count-- <= 0) break;
        if (const auto account = _store.Accounts().Find(other)) players.push_back(Describe(*account));
    }
    return players;
}

std::vector<std::string> BackendClient::GetPlayerFriendsIds(List<Protobuf::RelationshipStatus> statuses) {
    List<string> ids;
    for (const AccountId other : _store.Relations().Of(_account, ReadRelations(statuses))) {
        ids.push_back(std::to_string(other));
    }
    return ids;
}

std::optional<Protobuf::RelatedPlayer> BackendClient::GetPlayerFriendById(string playerId) {
    const auto account = _store.Accounts().Find(ReadId(playerId));
    return account ? std::optional(Describe(*account)) : std::nullopt;
}

std::vector<Protobuf::Avatar> BackendClient::GetAvatars(List<string> ids) {
    if (ids.size() > MaxPicturesAtOnce) throw RefusedCall(BadArguments);
    List<Protobuf::Avatar> avatars;
    for (const string& id : ids) {
        Protobuf::Avatar& avatar = avatars.emplace_back();
        avatar.set_id(id);
        if (const auto picture = _store.Accounts().Picture(id))
            avatar.set_image(picture->data(), picture->size());
    }
    return avatars;
}

Protobuf::RelationshipStatus BackendClient::IgnoreFriendRequest(string playerId) {
    return Protobuf::RelationshipStatus(_store.Relations().Ignore(_account, ReadId(playerId)));
}
Protobuf::RelationshipStatus BackendClient::BlockFriend(string playerId) {
    return Protobuf::RelationshipStatus(_store.Relations().Block(_account, ReadId(playerId)));
}
Protobuf::RelationshipStatus BackendClient::UnblockFriend(string playerId) {
    return Protobuf::RelationshipStatus(_store.Relations().Unblock(_account, ReadId(playerId)));
}

// --- Statistics, items and files ---

Protobuf::PlayerStats BackendClient::GetStats() {
    const auto values = _store.Accounts().Stats(_account);
    Protobuf::PlayerStats stats;
    for (const char* name : StatNames) {
        Protobuf::Stat* stat = stats.add_stats();
        stat->set_name(name);
        stat->set_stattype(Protobuf::INT);
        if (const auto value = values.find(name); value != values.end()) stat->set_intvalue(value->second);
    }
    return stats;
}

void BackendClient::StoreStats(List<Protobuf::StatUpdate> stats, List<Protobuf::AchievementUpdate>) {
    if (stats.size() > std::size(StatNames)) throw RefusedCall(BadArguments);
    Transaction change(_store);
    for (const Protobuf::StatUpdate& stat : stats) {
        if (std::ranges::find(StatNames, stat.name()) == std::end(StatNames)) throw RefusedCall(UnknownStat);
        _store.Accounts().SetStat(_account, stat.name(), stat.intdata());
    }
    change.Commit();
}

std::vector<Protobuf::ItemDefinition> BackendClient::GetInventoryItemDefinitions() {
    List<Protobuf::ItemDefinition> definitions;
    for (const ItemDefinition& item : ItemCatalogue()) {
        Protobuf::ItemDefinition& definition = definitions.emplace_back();
        definition.set_id(item.id);
        definition.set_displayname(item.name);
        (*definition.mutable_properties())["rarity"] = std::to_string(item.rarity);
        (*definition.mutable_properties())["collection"] = item.collection;
        if (item.IsForSale()) AddAmount(definition.mutable_buyprice(), item.PriceCurrency(), item.Price());
        if (item.SellPrice() > 0) AddAmount(definition.mutable_sellprice(), Currency::Gold, item.SellPrice());
    }
    return definitions;
}

Protobuf::Inventory BackendClient::GetPlayerInventory() {
    Protobuf::Inventory inventory;
    for (const Currency currency : {Currency::Coins, Currency::Gold}) {
        AddAmount(inventory.mutable_currencies(), currency, _store.Items().Balance(_account, currency));
    }
    for (const Item& item : _store.Items().Of(_account)) WriteItem(item, inventory.add_items());
    return inventory;
}

Protobuf::InventoryChange BackendClient::ExchangeInventoryItems(string exchange,
                                                                List<Protobuf::CurrencyAmount> currencies,
                                                                List<int32> items) {
    size_t step = 0;
    while (exchange != "veteran" + std::to_string(step + 1)) {
        if (++step == VeteranMedals.size()) throw RefusedCall(UnknownExchange);
    }

    Transaction change(_store);
    List<int32> held;
    int heldMedal = 0;
    for (const Item& item : _store.Items().Of(_account)) {
        if (std::ranges::find(VeteranMedals, item.definition) == VeteranMedals.end()) continue;
        held.push_back(item.id);
        heldMedal = item.definition;
    }
    const bool fits =
        heldMedal == (step == 0 ? 0 : VeteranMedals[step - 1]) && items == held && currencies.empty();
    if (!fits || _store.Accounts().Find(_account)->experience < HighestLevelExperience) {
        throw RefusedCall(ExchangeRefused);
    }

    for (const int32 item : held) _store.Items().Remove(_account, item);
    // The next medal has to be earned from zero. Reset the level and experience here, because the game only
    // does so after the answer, which it may never receive.
    _store.Accounts().ResetExperience(_account);
    for (const char* const name : StatNames) _store.Accounts().SetStat(_account, name, 0);
    Protobuf::InventoryChange gained;
    WriteItem(_store.Items().Add(_account, VeteranMedals[step]), gained.add_items());
    change.Commit();
    return gained;
}

std::vector<Protobuf::StorageFile> BackendClient::ReadAllFiles() {
    List<Protobuf::StorageFile> files;
    for (const auto& [name, data] : _store.Files().Of(_account)) {
        Protobuf::StorageFile& file = files.emplace_back();
        file.set_filename(name);
        file.set_filedata(data.data(), data.size());
    }
    return files;
}

void BackendClient::WriteFile(string name, Engine::Bytes data) {
    if (!_store.TakeSpace(_network, data.size()) || !_store.Files().Write(_account, name, data)) {
        throw RefusedCall(FileRefused);
    }
}

// --- Provided by the player service instead, or not at all yet ---

std::vector<Protobuf::LobbyInvite> BackendClient::GetInvitesToLobby() {
    return {};
}
std::vector<Protobuf::ChatUser> BackendClient::GetChatUsers() {
    return {};
}
std::int32_t BackendClient::GetUnreadChatUsersCount() {
    return 0;
}
std::vector<Protobuf::StringPair> BackendClient::GetGameSettings() {
    return {};
}
void BackendClient::TakeUserEvents(List<Protobuf::UserEvent>) {}

}  // namespace Servers
