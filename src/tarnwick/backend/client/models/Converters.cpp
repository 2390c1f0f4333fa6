#include "tarnwick/backend/client/models/Converters.h"

namespace Vornhelm::Brannic {

namespace {

template <class Map, class Entries>
Map CopyMap(const Entries& entries) {
    return Map(entries.begin(), entries.end());
}

std::map<std::int32_t, std::int32_t> ReadPrices(
    const google::protobuf::RepeatedPtrField<Protobuf::CurrencyAmount>& amounts) {
    std::map<std::int32_t, std::int32_t> prices;
    for (const auto& amount : amounts) {
        if (!prices.emplace(amount.currencyid(), amount.amount()).second) {
            throw Engine::DuplicateKeyError("two prices in currency " + std::to_string(amount.currencyid()));
        }
    }
    return prices;
}

}  // namespace

// --- Players ---

std::shared_ptr<const GameRoomRecord> GameRoomConverter::ToModel(const Protobuf::RoomGame& message) {
    return std::make_shared<GameRoomRecord>(
        GameRoomRecord{message.region(), message.roomname(), message.version(),
                       CopyMap<std::map<std::string, std::string>>(message.roomproperties())});
}

Protobuf::RoomGame GameRoomConverter::ToProto(const GameRoomRecord& room) {
    Protobuf::RoomGame message;
    message.set_region(room.Region);
    message.set_roomname(room.RoomName);
    message.set_version(room.Version);
    return message;
}

std::shared_ptr<const PlayInGame> PlayInGameConverter::ToModel(const Protobuf::PlayInGame& message) {
    return std::make_shared<PlayInGame>(
        PlayInGame{message.gamecode(), message.gameversion(), message.lobbyid(),
                   message.has_roomgame() ? GameRoomConverter::ToModel(message.roomgame()) : nullptr});
}

std::shared_ptr<PlayerStatus> PlayerStatusConverter::ToModel(const Protobuf::PlayerStatus& message) {
    return std::make_shared<PlayerStatus>(
        message.has_playingame() ? PlayInGameConverter::ToModel(message.playingame()) : nullptr,
        OnlineStatusMapper::ToModel(message.onlinestatus()));
}

void BackendPlayerConverter::Fill(BackendPlayer& player, const Protobuf::Player& message) {
    player.SetId(message.id());
    player.SetUid(message.uid());
    player.SetName(message.name());
    player.SetAvatarImage(nullptr);
    player.SetAvatarId(message.avatarid());
    player.SetPlayTime(message.playtime());
    if (message.has_playerstatus()) player.SetStatus(PlayerStatusConverter::ToModel(message.playerstatus()));
}

std::shared_ptr<BackendPlayer> BackendPlayerConverter::ToModel(const Protobuf::Player& message) {
    auto player = std::make_shared<BackendPlayer>();
    Fill(*player, message);
    return player;
}

std::shared_ptr<BackendUser> BackendUserConverter::ToModel(const Protobuf::RelatedPlayer& message) {
    if (!message.has_player()) throw Engine::ArgumentNullError("the backend sent a user without a player");
    auto user = std::make_shared<BackendUser>();
    BackendPlayerConverter::Fill(*user, message.player());
    user->SetRelationship(RelationshipStatusMapper::ToModel(message.relationshipstatus()));
    return user;
}

// --- Lobbies ---

std::shared_ptr<const GameServerRecord> GameServerConverter::ToModel(const Protobuf::GameServer& message) {
    return std::make_shared<GameServerRecord>(
        GameServerRecord{message.serverid(), message.servertext(), message.servernumber()});
}

std::shared_ptr<const LobbyInvite> LobbyInviteConverter::ToModel(const Protobuf::LobbyInvite& message) {
    return std::make_shared<LobbyInvite>(message.lobbyid(), BackendUserConverter::ToModel(message.sender()),
                                         message.time());
}

std::shared_ptr<BackendLobby> BackendLobbyConverter::ToModel(const Protobuf::Lobby& message) {
    return std::make_shared<BackendLobby>(
        message.id(), message.ownerid(), message.name(), LobbyTypeMapper::ToModel(message.lobbytype()),
        message.joinable(), message.maxmembers(), CopyMap<BackendLobby::DataMap>(message.data()),
        BackendUserConverter::ToModelList(message.members()),
        BackendUserConverter::ToModelList(message.invited()),
        message.has_gameserver() ? GameServerConverter::ToModel(message.gameserver()) : nullptr,
        message.has_roomgame() ? GameRoomConverter::ToModel(message.roomgame()) : nullptr);
}

LobbyFilter LobbyFilterConverter::ToModel(const Protobuf::LobbyFilter& message) {
    return {message.key(), message.intvalue(), message.floatvalue(), message.stringvalue(),
            ComparisonMapper::ToModel(message.comparison())};
}

Protobuf::LobbyFilter LobbyFilterConverter::ToProto(const LobbyFilter& filter) {
    Protobuf::LobbyFilter message;
    message.set_key(filter.Key);
    message.set_intvalue(filter.IntValue);
    message.set_floatvalue(filter.FloatValue);
    message.set_stringvalue(filter.StringValue);
    message.set_comparison(ComparisonMapper::ToProto(filter.Comparison));
    return message;
}

// --- Chat ---

std::shared_ptr<ChatMessage> ChatMessageConverter::ToModel(const Protobuf::ChatMessage& message,
                                                           std::shared_ptr<BackendUser> sender) {
    return std::make_shared<ChatMessage>(
        ChatMessage{std::move(sender), message.text(), message.time(), message.isread()});
}

std::shared_ptr<const ChatGroup> ChatGroupConverter::ToModel(const Protobuf::Group& message) {
    return std::make_shared<ChatGroup>(ChatGroup{message.id(), message.name(), message.avatarid(),
                                                 BackendPlayerConverter::ToModelList(message.members())});
}

std::shared_ptr<Conversation> ConversationConverter::ToModel(const Protobuf::ChatUser& message,
                                                             bool isGroup) {
    if (!isGroup) {
        return std::make_shared<Conversation>(BackendUserConverter::ToModel(message.player()), message.text(),
                                              message.time(), message.unreadcount());
    }
    const auto group = message.has_group() ? ChatGroupConverter::ToModel(message.group()) : nullptr;
    return std::make_shared<Conversation>(group, message.text(), message.time(), message.unreadcount());
}

// --- Inventory ---

CurrencyAmounts CurrencyAmountsConverter::ToModel(const Messages& messages) {
    CurrencyAmounts amounts;
    for (const auto& message : messages) amounts.Add(message.currencyid(), message.amount());
    return amounts;
}

CurrencyAmountsConverter::Messages CurrencyAmountsConverter::ToProto(const CurrencyAmounts& amounts) {
    Messages messages;
    for (const auto& [currency, amount] : amounts) {
        messages.emplace_back().set_currencyid(currency);
        messages.back().set_amount(amount);
    }
    return messages;
}

std::shared_ptr<const ItemDefinition> ItemDefinitionConverter::ToModel(
    const Protobuf::ItemDefinition& message) {
    return std::make_shared<ItemDefinition>(ItemDefinition{
        message.id(), message.displayname(), ReadPrices(message.buyprice()), ReadPrices(message.sellprice()),
        CopyMap<std::map<std::string, std::string>>(message.properties())});
}

std::shared_ptr<InventoryItem> InventoryItemConverter::ToModel(const Protobuf::InventoryItem& message) const {
    auto item = std::make_shared<InventoryItem>();
    item->SetId(message.id());
    const auto definition = _definitions.find(message.definitionid());
    if (definition != _definitions.end()) item->SetDefinition(definition->second);
    item->SetQuantity(message.quantity());
    item->SetFlags(message.flags());
    item->SetExtraValue(message.time());
    return item;
}

InventoryChange InventoryItemConverter::ToModel(const Protobuf::InventoryChange& message) const {
    return {CurrencyAmountsConverter::ToModel({message.currencies().begin(), message.currencies().end()}),
            ToModelList(message.items())};
}

}  // namespace Vornhelm::Brannic
