#include "servers/players/PushQueue.h"

#include "protocol/players/Texts.h"
#include "servers/store/ItemCatalogue.h"

namespace Servers {

using namespace Vornhelm::Tarnwick::ServiceProtocol;
using Engine::Json;
using Engine::JsonList;
using Engine::JsonMap;

namespace {

JsonMap Push(const std::string& group, const std::string& name, const JsonMap& fields) {
    JsonMap message{{Key::Kind, group + "_" + name}};
    for (const auto& [key, value] : fields) message.Set(key, value);
    return message;
}

JsonMap InventoryChange(InventoryChangeType type, const std::string& value) {
    return {{Key::Type, int(type)}, {Key::Value, value}};
}

}  // namespace

PushQueue::Waiting* PushQueue::For(AccountId player) {
    if (!_store.Players().Get(player).isOnline) return nullptr;
    const auto [waiting, isFirst] = _waiting.try_emplace(player);
    if (isFirst) _listeners.push_back(player);
    return &waiting->second;
}

void PushQueue::Add(AccountId player, const std::string& group, const std::string& name, JsonMap fields) {
    if (Waiting* const waiting = For(player)) waiting->messages.push_back(Push(group, name, fields));
}

void PushQueue::AddPlayer(AccountId player) {
    for (const AccountId other : _store.Relations().Of(player, {Relation::Friend})) {
        if (Waiting* const waiting = For(other)) waiting->friends.insert(player);
    }
    if (const Servers::Lobby* const lobby = _lobbies.Of(player)) AddLobby(*lobby);
    for (const Servers::Lobby* const lobby : _lobbies.Inviting(player)) AddLobby(*lobby);
}

void PushQueue::AddLobby(const Servers::Lobby& lobby) {
    for (const AccountId member : lobby.members) AddLobbyOf(member);
}

void PushQueue::AddLobbyOf(AccountId player) {
    if (Waiting* const waiting = For(player)) waiting->hasLobby = true;
}

void PushQueue::Add(const Change& change) {
    if (change.kind == Change::Kind::Name || change.kind == Change::Kind::Avatar) AddPlayer(change.account);
    const ItemDefinition* const item = FindItemDefinition(change.item.definition);
    if (item && item->IsBadge()) {
        if (const Servers::Lobby* const lobby = _lobbies.Of(change.account)) AddLobby(*lobby);
    }

    Waiting* const waiting = For(change.account);
    if (!waiting) return;
    switch (change.kind) {
        case Change::Kind::Name:
        case Change::Kind::Avatar:
        case Change::Kind::Read:
            waiting->hasSummary = true;
            break;
        case Change::Kind::Message:
            waiting->hasSummary = true;
            for (const Message& message : _store.Messages().History(change.account, change.other, 0, 1)) {
                waiting->messages.push_back(Push(Group::Notification, Name::Message,
                                                 {{Key::Message, _records.ChatMessage(message)}}));
            }
            break;
        case Change::Kind::Experience:
        case Change::Kind::Counters:
            waiting->hasCounters = true;
            break;
        case Change::Kind::Balance:
            waiting->hasBalances = true;
            break;
        case Change::Kind::Item:
            waiting->items.push_back(
                InventoryChange(InventoryChangeType::Item, PlayerRecords::Item(change.item)));
            break;
        case Change::Kind::ItemGone:
            waiting->items.push_back(
                InventoryChange(InventoryChangeType::ItemGone, PlayerRecords::Item(change.item)));
            break;
        case Change::Kind::Relation:
            waiting->hasSummary = true;
            if (_store.Relations().Get(change.account, change.other) == Relation::RequestReceived) {
                waiting->messages.push_back(
                    Push(Group::Friends, Name::Ask,
                         {{Key::Friend, _records.Player(change.other, change.account)}}));
            } else {
                waiting->friends.insert(change.other);
            }
            break;
    }
}

JsonList PushQueue::Write(AccountId player, Waiting& waiting) const {
    JsonList messages;
    const auto add = [&](const char* group, const char* name, const JsonMap& fields) {
        messages.push_back(Push(group, name, fields));
    };
    if (waiting.hasSummary) add(Group::Main, Name::Profile, _records.Summary(player));
    if (waiting.hasCounters) add(Group::Profile, Name::Update, _records.Counters(player));
    if (waiting.hasBalances) {
        int index = 0;
        for (const Currency currency : {Currency::Coins, Currency::Gold}) {
            const int amount = _store.Items().Balance(player, currency);
            waiting.items.push_back(InventoryChange(InventoryChangeType::Balance,
                                                    std::to_string(index++) + "%" + std::to_string(amount)));
        }
    }
    if (!waiting.items.empty()) add(Group::Inventory, Name::Update, {{Key::List, waiting.items}});
    for (const AccountId other : waiting.friends) {
        JsonMap fields{{Key::Friend, _records.Player(other, player)}};
        if (_store.Relations().Get(player, other) != Relation::Friend) fields.Set(Key::Removed, true);
        add(Group::Friends, Name::Update, fields);
    }
    if (waiting.hasLobby) add(Group::Lobby, Name::Update, {{Key::Lobby, _records.Lobby(player)}});
    messages.insert(messages.end(), waiting.messages.begin(), waiting.messages.end());
    return messages;
}

JsonList PushQueue::Take(AccountId player) {
    auto waiting = _waiting.extract(player);
    return waiting ? Write(player, waiting.mapped()) : JsonList();
}

}  // namespace Servers
