#include "servers/players/PlayerClient.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "servers/store/Seed.h"

namespace Servers {

using namespace Vornhelm::Tarnwick::ServiceProtocol;
using Engine::Json;
using Engine::JsonList;
using Engine::JsonMap;

namespace {

constexpr int MaxPlayersAtOnce = 100;
constexpr int LastPage = 1'000'000;
constexpr size_t LongestQuery = 64;
constexpr size_t LongestId = 64;
constexpr size_t LongestMessage = 500;
constexpr int MessagePreview = 80;         // characters, enough to fill a row of the chat list
constexpr size_t LongestPicture = 90'000;  // 64 KB as Base64
constexpr size_t MaxFriends = 200;
constexpr size_t MaxOpenRequests = 50;

constexpr size_t MaxLevels = 32;
constexpr size_t LongestSetting = 64;

constexpr int MaxExperience = 5000;
constexpr int MaxCount = 100'000;
constexpr int MaxDropNumber = 9;
constexpr size_t MaxWeapons = 64;
constexpr size_t MaxIngredients = 10;

constexpr int IsId = 1;
constexpr int Admitted = 0, NotAdmitted = 1;

std::string FirstCharacters(std::string_view text, int count) {
    std::string_view rest = text;
    while (count-- > 0 && !rest.empty()) Engine::TakeCharacter(rest);
    return std::string(text.substr(0, text.size() - rest.size()));
}

}  // namespace

const std::map<std::string, PlayerClient::Operation>& PlayerClient::Operations() {
    static const auto& operations = *new std::map<std::string, Operation>{
        {Request::Search, &PlayerClient::Search},
        {Request::Relations, &PlayerClient::Relations},
        {Request::Conversations, &PlayerClient::Conversations},
        {Request::History, &PlayerClient::History},
        {Request::Send, &PlayerClient::Send},
        {Request::Befriend, &PlayerClient::Befriend},
        {Request::Unfriend, &PlayerClient::Unfriend},
        {Request::Avatar, &PlayerClient::Avatar},
        {Request::SetName, &PlayerClient::SetName},
        {Request::SetAvatar, &PlayerClient::SetAvatar},
        {Request::CreateLobby, &PlayerClient::CreateLobby},
        {Request::LeaveLobby, &PlayerClient::LeaveLobby},
        {Request::JoinLobby, &PlayerClient::JoinLobby},
        {Request::DeclineLobby, &PlayerClient::DeclineLobby},
        {Request::InviteLobby, &PlayerClient::InviteLobby},
        {Request::KickLobby, &PlayerClient::KickLobby},
        {Request::RevokeLobby, &PlayerClient::RevokeLobby},
        {Request::SetLobby, &PlayerClient::SetLobby},
        {Request::LobbyChat, &PlayerClient::LobbyChat},
        {Request::LobbyGame, &PlayerClient::LobbyGame},
        {Request::EnterMatch, &PlayerClient::EnterMatch},
        {Request::MatchChat, &PlayerClient::MatchChat},
        {Request::MatchStats, &PlayerClient::MatchStats},
        {Request::MatchXp, &PlayerClient::MatchXp},
        {Request::MatchDrop, &PlayerClient::MatchDrop},
        {Request::Admit, &PlayerClient::Admit},
        {Request::ItemState, &PlayerClient::ItemState},
        {Request::BuyItem, &PlayerClient::BuyItem},
        {Request::OpenItem, &PlayerClient::OpenItem},
        {Request::CraftItems, &PlayerClient::CraftItems},
        {Request::Exchange, &PlayerClient::Exchange},
    };
    return operations;
}

JsonMap PlayerClient::Answer(const JsonMap& message) {
    const MessageFields fields(message);
    const auto operation = Operations().find(fields.Text(Key::Kind, LongestId));
    if (operation == Operations().end()) throw BadMessage("unknown kind");
    return (this->*operation->second)(fields);
}

void PlayerClient::Notify(Notice notice) {
    _world.pushQueue.Add(_player, Group::Main, Name::Notice, {{Key::Number, int(notice)}});
}

PlayerClient::Reply PlayerClient::ReportRefusal(ItemTrade::Refusal refusal) {
    if (!refusal) return {};
    Notify(*refusal);
    return {{Key::Error, int(*refusal)}};
}

// --- Players and messages ---

PlayerClient::Reply PlayerClient::ListPlayers(const std::vector<AccountId>& players) const {
    JsonList records;
    for (const AccountId player : players) records.push_back(_world.records.Player(player, _player));
    return {{Key::List, records}};
}

PlayerClient::Reply PlayerClient::Search(Fields message) {
    const int size = message.Number(Key::Size, 1, MaxPlayersAtOnce);
    const int offset = message.Number(Key::Page, 0, LastPage) * size;
    std::vector<AccountId> players;
    for (const Account& account :
         _world.store.Accounts().Search(message.Text(Key::Query, LongestQuery), _player, offset, size)) {
        players.push_back(account.id);
    }
    return ListPlayers(players);
}

PlayerClient::Reply PlayerClient::Relations(Fields message) {
    const auto relation = Relation(message.Number(Key::Relation, 2, 4));
    const size_t size = message.Number(Key::Size, 1, MaxPlayersAtOnce);
    const size_t offset = message.Number(Key::Page, 0, LastPage) * size;
    if (relation == Relation::Friend) throw BadMessage("friends are in the profile");
    std::vector<AccountId> players = _world.store.Relations().Of(_player, {relation});
    players.erase(players.begin(), players.begin() + std::ptrdiff_t(std::min(offset, players.size())));
    players.resize(std::min(size, players.size()));
    return ListPlayers(players);
}

PlayerClient::Reply PlayerClient::Conversations(Fields) {
    JsonList texts, latest;
    for (Conversation& conversation : _world.store.Messages().Conversations(_player)) {
        texts.push_back(_world.records.Conversation(conversation, _player));
        conversation.latest.text = FirstCharacters(conversation.latest.text, MessagePreview);
        latest.push_back(_world.records.ChatMessage(conversation.latest));
    }
    return {{Key::Conversations, texts}, {Key::List, latest}};
}

PlayerClient::Reply PlayerClient::History(Fields message) {
    const AccountId partner = message.Player(Key::Id);
    const int size = message.Number(Key::Size, 1, MaxPlayersAtOnce);
    const int page = message.Number(Key::Page, 0, LastPage);
    if (page == 0) {  // if this fails, the messages can still be read
        Engine::Guard("marking messages as read",
                      [&] { _world.store.Messages().MarkRead(_player, partner); });
    }
    JsonList texts;
    for (const Message& line : _world.store.Messages().History(_player, partner, page * size, size)) {
        texts.push_back(_world.records.ChatMessage(line));
    }
    return {{Key::List, texts}};
}

PlayerClient::Reply PlayerClient::Send(Fields message) {
    const AccountId receiver = message.Player(Key::Id);
    const std::string text = message.Line(Key::Value, LongestMessage);
    const bool isSomebody = receiver != _player && _world.store.Accounts().Find(receiver);
    if (!_world.RateLimitsOf(_player).chatLines.Take(Engine::SteadyTime()) ||
        (isSomebody && (!MayContact(receiver) || !_world.store.TakeSpace(_network, text.size())))) {
        return {{Key::Error, int(Notice::TooManyRequests)}};  // the chat reports it and restores the text
    }
    if (isSomebody && _world.store.Relations().Get(receiver, _player) != Relation::Blocked) {
        _world.store.Messages().Send(_player, receiver, text);
    }
    return {};
}

bool PlayerClient::MayContact(AccountId other) {
    return other <= LastBuiltInPlayer || _world.store.Relations().Get(_player, other) == Relation::Friend ||
           _world.store.Messages().HasWritten(other, _player) ||
           _world.RateLimitsOf(other).strangersLines.Take(_network, Engine::SteadyTime());
}

PlayerClient::Reply PlayerClient::Befriend(Fields message) {
    const AccountId other = message.Player(Key::Id);
    RelationTable& relations = _world.store.Relations();
    const Relation now = relations.Get(_player, other);
    if (now == Relation::RequestSent) return {};  // the game may repeat the request
    const auto isFull = [&](AccountId player) {
        // Every new player has a built-in friend, so built-in players have no limit.
        return player > LastBuiltInPlayer && relations.Of(player, {Relation::Friend}).size() >= MaxFriends;
    };
    if (now == Relation::RequestReceived || now == Relation::Ignored) {
        if (isFull(_player) || isFull(other)) return ReportRefusal(Notice::TooManyFriends);
    } else {
        const size_t asked = relations.Of(_player, {Relation::RequestSent}).size();
        if (asked >= MaxOpenRequests) return ReportRefusal(Notice::TooManyAsked);
        const std::uint64_t time = Engine::SteadyTime();
        if (!_world.RateLimitsOf(_player).newFriends.Take(time) ||
            (other > LastBuiltInPlayer &&
             !_world.RateLimitsOf(other).strangersRequests.Take(_network, time))) {
            return ReportRefusal(Notice::TooManyRequests);
        }
    }
    relations.Ask(_player, other);
    return {};
}

PlayerClient::Reply PlayerClient::Unfriend(Fields message) {
    _world.store.Relations().End(_player, message.Player(Key::Id));
    return {};
}

PlayerClient::Reply PlayerClient::Avatar(Fields message) {
    const auto picture = _world.store.Accounts().Picture(message.Text(Key::Id, LongestId));
    return picture ? Reply{{Key::Value, Engine::ToBase64(*picture)}} : Reply();
}

PlayerClient::Reply PlayerClient::SetName(Fields message) {
    Engine::RateLimit& profileChanges = _world.RateLimitsOf(_player).profileChanges;
    const std::uint64_t now = Engine::SteadyTime();
    if (!profileChanges.Has(now)) return ReportRefusal(Notice::TooManyRequests);
    if (_world.store.Accounts().SetName(_player, message.Text(Key::Value, LongestMessage))) {
        profileChanges.Take(now);
    } else {
        Notify(Notice::NameRefused);  // nobody else sees this, so the player may try until a name is free
    }
    return {};
}

PlayerClient::Reply PlayerClient::SetAvatar(Fields message) {
    const Json& text = message.Value(Key::Value);
    const auto picture = text.IsText() && text.AsText().size() <= LongestPicture
                             ? Engine::FromBase64(text.AsText())
                             : std::nullopt;
    if (!_world.RateLimitsOf(_player).profileChanges.Take(Engine::SteadyTime()))
        return ReportRefusal(Notice::TooManyRequests);
    if (!picture || !_world.store.Accounts().SetAvatar(_player, *picture)) Notify(Notice::PictureRefused);
    return {};
}

// --- The party lobby ---

Lobby* PlayerClient::OwnLobby() const {
    Lobby* const lobby = _world.lobbies.Of(_player);
    return lobby && lobby->Owner() == _player ? lobby : nullptr;
}

PlayerClient::Reply PlayerClient::CreateLobby(Fields) {
    _world.CreateLobby(_player);
    return {};
}

PlayerClient::Reply PlayerClient::LeaveLobby(Fields) {
    _world.LeaveLobby(_player);
    return {};
}

PlayerClient::Reply PlayerClient::JoinLobby(Fields message) {
    Lobby* const lobby = _world.lobbies.Find(message.Text(Key::Id, LongestId));
    if (!lobby) return {{Key::Error, int(JoinError::Gone)}};
    if (lobby->HasMember(_player)) return {};
    const bool isFriend = std::ranges::any_of(lobby->members, [&](AccountId member) {
        return _world.store.Relations().Get(_player, member) == Relation::Friend;
    });
    const bool isOpen = lobby->HasInvited(_player) || lobby->type == Lobby::Type::Public ||
                        (lobby->type == Lobby::Type::FriendsOnly && isFriend);
    if (!isOpen || lobby->banned.contains(_player)) return {{Key::Error, int(JoinError::NotOpen)}};
    if (!lobby->isIdle) return {{Key::Error, int(JoinError::Playing)}};
    if (lobby->IsFull()) return {{Key::Error, int(JoinError::Full)}};
    _world.JoinLobby(*lobby, _player);
    return {};
}

PlayerClient::Reply PlayerClient::DeclineLobby(Fields message) {
    Lobby* const lobby = _world.lobbies.Find(message.Text(Key::Id, LongestId));
    if (lobby && std::erase(lobby->invited, _player) > 0) _world.pushQueue.AddLobby(*lobby);
    return {};
}

PlayerClient::Reply PlayerClient::InviteLobby(Fields message) {
    const AccountId guest = message.Player(Key::Id);
    Lobby* const lobby = _world.lobbies.Of(_player);
    if (!lobby || !lobby->isIdle || lobby->HasMember(guest)) return ReportRefusal(Notice::LobbyRefused);
    // Otherwise two players whom the owner kicks in turn could keep bringing each other back.
    if (lobby->banned.contains(guest) && lobby->Owner() != _player)
        return ReportRefusal(Notice::LobbyRefused);
    if (!_world.store.Players().Get(guest).isOnline) return ReportRefusal(Notice::PlayerOffline);
    if (!_world.RateLimitsOf(_player).invitations.Take(Engine::SteadyTime()) || !MayContact(guest))
        return ReportRefusal(Notice::TooManyRequests);
    if (_world.store.Relations().Get(guest, _player) != Relation::Blocked) {
        if (!lobby->HasInvited(guest)) {
            lobby->invited.push_back(guest);
            lobby->inviters[guest].clear();  // of an earlier invitation
        }
        lobby->inviters[guest].insert(_player);
        lobby->banned.erase(guest);
        _world.pushQueue.AddLobby(*lobby);
        _world.pushQueue.Add(guest, Group::Lobby, Name::Invite,
                             {{Key::Id, lobby->id}, {Key::Sender, _world.records.Player(_player, guest)}});
    }
    return {};
}

PlayerClient::Reply PlayerClient::KickLobby(Fields message) {
    const AccountId member = message.Player(Key::Id);
    Lobby* const lobby = OwnLobby();
    const bool isHere = lobby && lobby->HasMember(member);
    // Players who keep coming and going may have just left, and must not come back either.
    if (member != _player && (isHere || (lobby && lobby->former.contains(member)))) {
        lobby->Ban(member);
        _world.pushQueue.AddLobby(*lobby);
        if (isHere) _world.LeaveLobby(member);
    } else {
        Notify(Notice::LobbyRefused);
    }
    return {};
}

PlayerClient::Reply PlayerClient::RevokeLobby(Fields message) {
    Lobby* const lobby = OwnLobby();
    if (lobby && std::erase(lobby->invited, message.Player(Key::Id)) > 0) {
        _world.pushQueue.AddLobby(*lobby);
    } else {
        Notify(Notice::LobbyRefused);
    }
    return {};
}

PlayerClient::Reply PlayerClient::SetLobby(Fields message) {
    Lobby* const lobby = OwnLobby();
    if (!lobby) return {};
    const std::string setting = message.Text(Key::Setting, LongestSetting);
    if (setting == Setting::Mode) {
        lobby->mode = message.Line(Key::Value, LongestSetting);
        lobby->levels.clear();  // each mode has its own levels
    } else if (setting == Setting::Levels) {
        const Json& levels = message.Value(Key::Value);
        if (!levels.IsList() || levels.AsList().size() > MaxLevels) throw BadMessage("invalid levels");
        std::vector<std::string> names;
        for (const Json& level : levels.AsList()) {
            names.push_back(MessageFields::TextOf(level, LongestSetting));
        }
        lobby->levels = std::move(names);
    } else if (setting == Setting::Type) {
        const auto type = Lobby::Type(message.Number(Key::Value, 0, 2));
        if (lobby->members.size() > Lobby::MaxMembers(type)) {
            Notify(Notice::LobbyTooLarge);
        } else {
            lobby->type = type;
            lobby->banned.clear();  // a new type readmits everybody
        }
    } else if (setting == Setting::Flag) {
        lobby->isIdle = message.Number(Key::Value, 0, 1) == 1;
    } else {
        throw BadMessage("unknown lobby setting");
    }
    _world.pushQueue.AddLobby(*lobby);
    return {};
}

PlayerClient::Reply PlayerClient::LobbyChat(Fields message) {
    const std::string text = message.Line(Key::Value, LongestMessage);
    const Lobby* const lobby = _world.lobbies.Of(_player);
    if (!lobby || !_world.RateLimitsOf(_player).chatLines.Take(Engine::SteadyTime())) return {};
    for (const AccountId member : lobby->members) {
        _world.pushQueue.Add(member, Group::Lobby, Name::Chat,
                             {{Key::Sender, std::to_string(_player)}, {Key::Value, text}});
    }
    return {};
}

PlayerClient::Reply PlayerClient::LobbyGame(Fields message) {
    const std::string room = message.Room(Key::Game);
    const Lobby* const lobby = OwnLobby();
    if (!lobby || lobby->isIdle) throw BadMessage("the player owns no party that is searching");
    for (const AccountId member : lobby->members) {
        _world.pushQueue.Add(member, Group::Lobby, Name::Game, {{Key::Game, room}});
    }
    return {};
}

// --- The match ---

PlayerClient::Reply PlayerClient::EnterMatch(Fields message) {
    _world.EnterMatch(_player, message.Room(Key::Value));
    return {};
}

PlayerClient::Reply PlayerClient::MatchChat(Fields message) {
    const std::string text = message.Line(Key::Value, LongestMessage);
    const int team = message.Number(Key::Team, 0, 1);
    if (!_world.RateLimitsOf(_player).chatLines.Take(Engine::SteadyTime())) return {};
    for (const AccountId player : _world.FellowPlayers(_player)) {
        _world.pushQueue.Add(player, Group::Game, Name::Chat,
                             {{Key::Id, std::to_string(_player)}, {Key::Value, text}, {Key::Team, team}});
    }
    return {};
}

PlayerClient::Reply PlayerClient::MatchStats(Fields message) {
    const std::vector<int> totals = message.Numbers(Key::Totals, 2);
    const Json& weapons = message.Value(Key::Weapons);
    if (totals.size() != 2 || !weapons.IsMap() || weapons.AsMap().Count() > MaxWeapons) {
        throw BadMessage("invalid match statistics");
    }
    std::map<int, WeaponCounters> counters;
    for (const auto& [weapon, numbers] : weapons.AsMap()) {
        const auto id = Engine::TryParse<std::uint8_t>(weapon);
        const std::vector<int> counts = MessageFields::NumbersOf(numbers, 4);
        if (!id || counts.size() != 4 || std::ranges::max(counts) > MaxCount) {
            throw BadMessage("invalid weapon statistics");
        }
        counters[*id] = {counts[0], counts[1], counts[2], counts[3]};
    }
    if (std::ranges::max(totals) > MaxCount) throw BadMessage("statistics are out of range");
    MatchRewards::OpenRewards* const rewards = RewardsFor(message);
    if (rewards && rewards->statistics > 0) {
        _world.rewards.Give(_player, [&](MatchRewards::OpenRewards& open) {
            --open.statistics;
            _world.store.Accounts().AddMatch(_player, _world.rewards.SecondsInMatch(_player), totals[0],
                                             totals[1], counters);
        });
    }
    return {};
}

PlayerClient::Reply PlayerClient::MatchXp(Fields message) {
    const int experience = message.Number(Key::Experience, 0, MaxExperience);
    MatchRewards::OpenRewards* const rewards = RewardsFor(message);
    if (rewards && rewards->experience > 0) {
        _world.rewards.Give(_player, [&](MatchRewards::OpenRewards& open) {
            --open.experience;
            _world.store.Accounts().AddExperience(_player, experience);
        });
    }
    return {};
}

PlayerClient::Reply PlayerClient::MatchDrop(Fields message) {
    MatchRewards::OpenRewards* const rewards = RewardsFor(message);
    if (!rewards) return {};
    const int number = message.Has(Key::Number) ? message.Number(Key::Number, 0, MaxDropNumber) : 0;
    const auto given = rewards->given.find(number);
    if (number > 0 && given != rewards->given.end()) return given->second;
    if (rewards->drops <= 0) return {};
    _world.rewards.Give(_player, [&](MatchRewards::OpenRewards& open) {
        --open.drops;
        const ItemTrade::Drop drop = _world.trade.GiveDrop(_player);
        open.given[number] = drop.item ? Reply{{Key::Record, PlayerRecords::Item(*drop.item)}}
                                       : Reply{{Key::Coins, drop.coins}};
    });
    return rewards->given[number];
}

MatchRewards::OpenRewards* PlayerClient::RewardsFor(Fields message) {
    const bool isLatest =
        !message.Has(Key::Room) || _world.rewards.IsLatest(_player, message.Room(Key::Room));
    return isLatest ? &_world.rewards.Of(_player) : nullptr;
}

PlayerClient::Reply PlayerClient::Admit(Fields message) {
    const std::string player = message.Text(Key::Player, LongestId);
    std::string name = player;
    if (message.Number(Key::Flag, 0, 1) == IsId) {
        const auto id = Engine::TryParse<AccountId>(player);
        const auto account = id ? _world.store.Accounts().Find(*id) : std::nullopt;
        if (account) name = account->name;
    }
    const bool isUnwelcome = _world.banned.contains(player) || _world.banned.contains(name);
    return {{Key::Result, isUnwelcome ? NotAdmitted : Admitted}};
}

// --- Items ---

PlayerClient::Reply PlayerClient::ItemState(Fields message) {
    return ReportRefusal(_world.trade.SetState(_player, message.Number(Key::Item, 0, INT32_MAX),
                                               Servers::ItemState(message.Number(Key::State, 0, 1))));
}

PlayerClient::Reply PlayerClient::BuyItem(Fields message) {
    return ReportRefusal(_world.trade.Buy(_player, message.Number(Key::Item, 0, INT32_MAX),
                                          message.Number(Key::Count, 1, INT32_MAX)));
}

PlayerClient::Reply PlayerClient::OpenItem(Fields message) {
    const auto item = _world.trade.Open(_player, message.Number(Key::Item, 0, INT32_MAX));
    if (!item) return {};
    return {{Key::List, JsonList{JsonMap{{Key::Record, PlayerRecords::Item(*item)}}}}};
}

PlayerClient::Reply PlayerClient::CraftItems(Fields message) {
    const auto item = _world.trade.Craft(_player, message.Numbers(Key::List, MaxIngredients));
    if (!item) return {};
    return {{Key::List, JsonList{JsonMap{{Key::Record, PlayerRecords::Item(*item)}}}}};
}

PlayerClient::Reply PlayerClient::Exchange(Fields) {
    return ReportRefusal(_world.trade.Exchange(_player));
}

}  // namespace Servers
