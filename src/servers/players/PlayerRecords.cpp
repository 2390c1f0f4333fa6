#include "servers/players/PlayerRecords.h"

#include "engine/runtime/Text.h"
#include "protocol/players/Texts.h"
#include "servers/store/ItemCatalogue.h"

namespace Servers {

namespace Protocol = Vornhelm::Tarnwick::ServiceProtocol;
using Engine::Json;
using Engine::JsonList;
using Engine::JsonMap;

// --- Texts ---

std::string PlayerRecords::PlayerAt(AccountId player, const std::string& place) const {
    const Account account = _store.Accounts().Find(player).value_or(Account());
    const bool isOnline = _store.Players().Get(player).isOnline;
    return Engine::Format("{0};{1};{2};{3};{4}", isOnline ? 1 : 0, player, account.name, account.avatar,
                          place);
}

std::string PlayerRecords::Player(AccountId player, AccountId viewer) const {
    const Presence::State state = _store.Players().Get(player);
    const Servers::Lobby* const lobby = _lobbies.Of(player);
    const bool areClose = player == viewer || (lobby && lobby->HasMember(viewer)) ||
                          _store.Relations().Get(player, viewer) == Relation::Friend;
    return PlayerAt(player, areClose ? state.lobby + ";" + state.match : ";");
}

std::string PlayerRecords::ChatMessage(const Message& message) const {
    return Engine::Format("{0}%{1}%{2}", PlayerAt(message.sender, ";"), message.text, message.time);
}

std::string PlayerRecords::Conversation(const Servers::Conversation& conversation, AccountId viewer) const {
    return Player(conversation.partner, viewer) + "#" + std::to_string(conversation.unread);
}

std::string PlayerRecords::Item(const Servers::Item& item) {
    return Engine::Format("{0};{1};{2}", item.id, item.definition, int(item.state));
}

JsonList PlayerRecords::ItemDefinitions() {
    JsonList texts;
    for (const ItemDefinition& definition : ItemCatalogue()) {
        texts.push_back(Engine::Format("{0};{1};{2};;{3}", definition.id, definition.rarity,
                                       definition.SellPrice(), definition.collection));
    }
    return texts;
}

// --- The profile ---

Json PlayerRecords::Lobby(AccountId player) const {
    const Servers::Lobby* const lobby = _lobbies.Of(player);
    if (!lobby) return nullptr;
    JsonList members, invited, levels;
    JsonMap data;
    for (const AccountId member : lobby->members) {
        members.push_back(Player(member, player));
        for (const Servers::Item& item : _store.Items().Of(member)) {
            if (item.state == ItemState::Equipped && FindItemDefinition(item.definition)->IsBadge()) {
                data.Set(Protocol::Lobby::Badge + std::to_string(member), item.definition);
            }
        }
    }
    for (const AccountId guest : lobby->invited) invited.push_back(Player(guest, player));
    for (const std::string& level : lobby->levels) levels.push_back(level);
    data.Set(
        Protocol::Lobby::Options,
        Json(JsonMap{{Protocol::Setting::Mode, lobby->mode}, {Protocol::Setting::Levels, levels}}).Write());
    return JsonMap{{Protocol::Lobby::Type, int(lobby->type)},
                   {Protocol::Lobby::Owner, std::to_string(lobby->Owner())},
                   {Protocol::Lobby::Flag, lobby->isIdle ? 1 : 0},
                   {Protocol::Lobby::Members, members},
                   {Protocol::Lobby::Invited, invited},
                   {Protocol::Lobby::Data, data}};
}

Json PlayerRecords::Inventory(AccountId player) const {
    JsonList items;
    for (const Servers::Item& item : _store.Items().Of(player)) items.push_back(Item(item));
    return JsonMap{{Protocol::Profile::Items, items},
                   {Protocol::Profile::Currencies, JsonList{_store.Items().Balance(player, Currency::Coins),
                                                            _store.Items().Balance(player, Currency::Gold)}}};
}

JsonMap PlayerRecords::Summary(AccountId player) const {
    const Account account = _store.Accounts().Find(player).value_or(Account());
    return {{Protocol::Profile::Name, account.name},
            {Protocol::Profile::Avatar, account.avatar},
            {Protocol::Profile::Messages, _store.Messages().UnreadCount(player)},
            {Protocol::Profile::Requests, _store.Relations().Of(player, {Relation::RequestReceived}).size()}};
}

JsonMap PlayerRecords::Counters(AccountId player) const {
    const Account account = _store.Accounts().Find(player).value_or(Account());
    WeaponCounters total;
    JsonMap weapons;
    for (const auto& [weapon, counters] : _store.Accounts().Weapons(player)) {
        total.shots += counters.shots;
        total.hits += counters.hits;
        total.kills += counters.kills;
        total.headshots += counters.headshots;
        weapons.Set(std::to_string(weapon),
                    JsonList{counters.shots, counters.hits, counters.kills, counters.headshots});
    }
    return {{Protocol::Profile::Experience, account.experience},
            {Protocol::Profile::Kills, total.kills},
            {Protocol::Profile::Deaths, account.deaths},
            {Protocol::Profile::Assists, account.assists},
            {Protocol::Profile::Shots, total.shots},
            {Protocol::Profile::Hits, total.hits},
            {Protocol::Profile::Headshots, total.headshots},
            {Protocol::Profile::Matches, account.matches},
            {Protocol::Profile::PlayTime, account.playTime},
            {Protocol::Profile::Weapons, weapons}};
}

JsonMap PlayerRecords::Profile(AccountId player) const {
    JsonList friends;
    for (const AccountId other : _store.Relations().Of(player, {Relation::Friend})) {
        friends.push_back(Player(other, player));
    }
    JsonMap profile{{Protocol::Profile::Id, std::to_string(player)},
                    {Protocol::Profile::Friends, friends},
                    {Protocol::Profile::Lobby, Lobby(player)},
                    {Protocol::Profile::Inventory, Inventory(player)}};
    for (const JsonMap& part : {Summary(player), Counters(player)}) {
        for (const auto& [key, value] : part) profile.Set(key, value);
    }
    return profile;
}

}  // namespace Servers
