#include "engine/runtime/Journal.h"
#include "tarnwick/core/Preferences.h"
#include "tarnwick/service/RecordFields.h"
#include "tarnwick/service/ServiceClock.h"
#include "tarnwick/service/SkerrInventory.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

using namespace ServiceProtocol;
using Brannic::BackendLobby;
using Brannic::BackendPlayer;

// --- The service's short texts ---

namespace {

constexpr size_t ShortestAvatarId = 2;

/// How many of the player's open friend requests are loaded to mark their recipients in search results.
constexpr int MaxKnownRequests = 100;

std::string AvatarIdOrNone(const std::string& text) {
    return text.size() < ShortestAvatarId ? std::string() : text;
}

Skerrow::Users ParsePlayers(const Json& list, Brannic::RelationshipStatus relationship = {}) {
    Skerrow::Users users;
    for (const Json& text : list.AsList()) {
        users.push_back(Skerrow::ParsePlayerRecord(text.AsText()));
        users.back()->SetRelationship(relationship);
    }
    return users;
}

/// Iris, a built-in player, greets everybody in English. The language tables translate her messages.
std::string InPlayersLanguage(const std::string& sender, std::string text) {
    if (sender != "Iris") return text;  // nobody else can have this name
    for (const char* const term : {"Messages.Greeting", "Messages.Proposal"}) {
        const bool isThis = LocalizationTerms::Get(term, true, 0, true, false, nullptr, "English") == text;
        if (isThis) return LocalizationTerms::Get(term).value_or(text);
    }
    return text;
}

}  // namespace

Skerrow::UserRef Skerrow::ParsePlayerRecord(std::string_view text) {
    const RecordFields fields("player", text, ";", 6);
    const std::string& id = fields.Text(1);
    auto user = std::make_shared<User>(
        BackendPlayer(id, id, fields.Text(2), AvatarIdOrNone(fields.Text(3)), nullptr));
    auto game = std::make_shared<Brannic::PlayInGame>();
    game->LobbyId = fields.Text(4);
    if (!fields.Text(5).empty()) game->GameRoom = ParseGameRoom(fields.Text(5));
    user->SetStatus(
        std::make_shared<Brannic::PlayerStatus>(game, Brannic::OnlineStatus(fields.Number<std::int32_t>(0))));
    return user;
}

std::shared_ptr<const Brannic::GameRoomRecord> Skerrow::ParseGameRoom(std::string_view text) {
    const RecordFields fields("room", text, "%", 2);
    return std::make_shared<Brannic::GameRoomRecord>(
        Brannic::GameRoomRecord{.Region = fields.Text(0), .RoomName = fields.Text(1), .Version = {}});
}

std::shared_ptr<Brannic::ChatMessage> Skerrow::ParseChatMessage(std::string_view text) {
    // The text in the middle may contain the separator itself.
    const size_t first = text.find('%');
    const size_t last = text.rfind('%');
    const auto time = first < last && last != std::string_view::npos
                          ? TryParse<std::int64_t>(text.substr(last + 1))
                          : std::nullopt;
    if (!time) throw ArgumentError("the service has sent a malformed chat message");
    const UserRef sender = ParsePlayerRecord(text.substr(0, first));
    const std::string said(text.substr(first + 1, last - first - 1));
    return std::make_shared<Brannic::ChatMessage>(
        Brannic::ChatMessage{.Sender = sender,
                             .Text = InPlayersLanguage(sender->Name(), said),
                             .Time = ServiceClock::ToDevice(*time),
                             .IsRead = true});
}

std::shared_ptr<Brannic::InventoryItem> Skerrow::ParseInventoryItem(std::string_view text) {
    const RecordFields fields("item", text, ";", 3);
    const auto kind = Main::Inventory::InventoryItemId(fields.Number<std::int32_t>(1));
    const auto definition = SkerrInventory::Definitions().find(kind);
    if (definition == SkerrInventory::Definitions().end()) {
        throw KeyNotFoundError("the service has sent an item of unknown kind: " + fields.Text(1));
    }
    auto item = std::make_shared<Brannic::InventoryItem>();
    item->SetId(fields.Number<std::int32_t>(0));
    item->SetFlags(fields.Number<std::int32_t>(2));
    item->SetQuantity(1);
    item->SetDefinition(definition->second);
    return item;
}

// --- The player, their friends and their party ---

Skerrow::UserRef Skerrow::GetLocalPlayer() const {
    const SkerrProfile& profile = _session->profile;
    const std::string id = profile.GetValue(Profile::Id).AsText();
    const auto player = std::make_shared<User>(
        BackendPlayer(id, id, profile.GetValue(Profile::Name).AsText(),
                      AvatarIdOrNone(profile.GetValue(Profile::Avatar).AsText()), nullptr));
    player->SetPlayTime(profile.GetValue(Profile::PlayTime).ToInt32());
    return player;
}

bool Skerrow::IsLocalPlayer(const User& user) const {
    return user.Id() == GetLocalPlayer()->Id();
}

Skerrow::Users Skerrow::GetFriends() const {
    return ParsePlayers(_session->profile.GetValue(Profile::Friends), Brannic::RelationshipStatus::Friend);
}

bool Skerrow::IsFriend(const std::string& playerId) const {
    return FindFriend(playerId) != nullptr;
}

Skerrow::UserRef Skerrow::FindFriend(const std::string& playerId) const {
    for (const UserRef& user : GetFriends()) {
        if (user->Id() == playerId) return user;
    }
    return nullptr;
}

std::int32_t Skerrow::GetUnreadMessageCount() const {
    return _session->profile.GetValue(Profile::Messages).ToInt32();
}

std::int32_t Skerrow::GetFriendRequestCount() const {
    return _session->profile.GetValue(Profile::Requests).ToInt32();
}

bool Skerrow::IsInLobby() const {
    // Players whom the service has signed out can request nothing more from their party.
    return !_session->isRefused && _session->profile.IsLoaded() &&
           !_session->profile.GetValue(Profile::Lobby).IsNull();
}

std::shared_ptr<BackendLobby> Skerrow::GetLobby() const {
    constexpr int maxInPrivateLobby = 10, maxInOthers = 5;
    const Json entry = _session->profile.GetValue(Profile::Lobby);
    const JsonMap& lobby = entry.AsMap();
    const auto type = BackendLobby::LobbyType(lobby.At(Lobby::Type).ToInt32());
    BackendLobby::DataMap data;
    for (const auto& [key, value] : lobby.At(Lobby::Data).AsMap()) {
        if (value.IsNull()) {
            Journal::Error("the party's data has no value for " + key);
        } else {
            data[key] = value.IsText() ? value.AsText() : value.Write();
        }
    }
    return std::make_shared<BackendLobby>(
        "", lobby.At(Lobby::Owner).AsText(), "", type, lobby.At(Lobby::Flag).ToInt32() == 1,
        type == BackendLobby::LobbyType::Private ? maxInPrivateLobby : maxInOthers, std::move(data),
        ParsePlayers(lobby.At(Lobby::Members)), ParsePlayers(lobby.At(Lobby::Invited)), nullptr, nullptr);
}

bool Skerrow::IsLobbyOwner() const {
    return IsInLobby() && GetLocalPlayer()->Id() == GetLobby()->OwnerId();
}

bool Skerrow::IsInOwnLobby(const std::string& playerId) const {
    if (!IsInLobby()) return false;
    const auto isPlayer = [&](const UserRef& member) { return member->Id() == playerId; };
    return std::ranges::any_of(GetLobby()->Members(), isPlayer);
}

std::shared_ptr<const Brannic::GameRoomRecord> Skerrow::FindPartyRoom() const {
    if (!IsInLobby()) return nullptr;
    for (const UserRef& member : GetLobby()->Members()) {
        const auto game = member->GetPlayInGame();
        if (!IsLocalPlayer(*member) && game && game->GameRoom) return game->GameRoom;
    }
    return nullptr;
}

Task<> Skerrow::SetLobbyFlag(bool flag) {
    Send(JsonMap{{Key::Kind, Request::SetLobby}, {Key::Setting, Setting::Flag}, {Key::Value, flag}});
    co_return;
}

// --- Requests to the service ---

Task<Json> Skerrow::RequestOrFail(JsonMap message) {
    const Json answer = co_await Request(std::move(message));
    if (answer.IsNull())
        throw InvalidOperationError(LocalizationTerms::Service::OperationFailed().value_or(""));
    co_return answer;
}

Task<Skerrow::Users> Skerrow::SearchPlayers(std::string text, int page, int pageSize) {
    const Users friends = GetFriends();
    const Json answer = co_await RequestOrFail(
        JsonMap{{Key::Kind, Request::Search}, {Key::Query, text}, {Key::Page, page}, {Key::Size, pageSize}});
    const Users found = ParsePlayers(answer.AsMap().At(Key::List));
    using enum Brannic::RelationshipStatus;
    const Users asked = co_await GetRelationships({RequestRecipient}, 0, MaxKnownRequests);
    for (const UserRef& user : found) {
        const auto isUser = [&](const UserRef& other) { return other->Id() == user->Id(); };
        if (std::ranges::any_of(friends, isUser)) {
            user->SetRelationship(Friend);
            continue;
        }
        if (std::ranges::any_of(asked, isUser)) user->SetRelationship(RequestRecipient);
        // The service does not reveal what strangers are doing, even after a friend request to them.
        user->SetStatus(std::make_shared<Brannic::PlayerStatus>(nullptr, user->GetOnlineStatus()));
    }
    co_return found;
}

Task<Skerrow::Users> Skerrow::GetRelationships(std::vector<Brannic::RelationshipStatus> statuses, int page,
                                               int pageSize) {
    using enum Brannic::RelationshipStatus;
    if (statuses.empty() || (statuses[0] != RequestInitiator && statuses[0] != RequestRecipient)) {
        co_return Users();
    }
    const Json answer = co_await RequestOrFail(JsonMap{{Key::Kind, Request::Relations},
                                                       {Key::Relation, int(statuses[0])},
                                                       {Key::Page, page},
                                                       {Key::Size, pageSize}});
    co_return ParsePlayers(answer.AsMap().At(Key::List), statuses[0]);
}

Task<std::vector<std::shared_ptr<Brannic::Conversation>>> Skerrow::GetConversations() {
    const Json answer = co_await RequestOrFail(JsonMap{{Key::Kind, Request::Conversations}});
    std::vector<std::shared_ptr<Brannic::Conversation>> conversations;
    for (const Json& entry : answer.AsMap().At(Key::Conversations).AsList()) {
        const std::string& text = entry.AsText();
        const size_t end = text.rfind('#');
        const auto unread =
            end == std::string::npos ? std::nullopt : TryParse<std::int32_t>(text.substr(end + 1));
        if (!unread) throw ArgumentError("the service has sent a malformed conversation");
        conversations.push_back(
            std::make_shared<Brannic::Conversation>(ParsePlayerRecord(text.substr(0, end)), "", 0, *unread));
    }
    // The latest messages, in the same order.
    const Json* const latest = answer.AsMap().Find(Key::List);
    for (size_t i = 0; latest && i < std::min(conversations.size(), latest->AsList().size()); i++) {
        const auto message = ParseChatMessage(latest->AsList()[i].AsText());
        conversations[i]->SetLastMessage(message->Text);
        conversations[i]->SetTime(message->Time);
    }
    co_return conversations;
}

Task<std::vector<std::shared_ptr<Brannic::ChatMessage>>> Skerrow::GetChatMessages(std::string playerId,
                                                                                  int page, int pageSize) {
    const Json answer = co_await RequestOrFail(JsonMap{
        {Key::Kind, Request::History}, {Key::Id, playerId}, {Key::Page, page}, {Key::Size, pageSize}});
    std::vector<std::shared_ptr<Brannic::ChatMessage>> messages;
    for (const Json& text : answer.AsMap().At(Key::List).AsList()) {
        messages.push_back(ParseChatMessage(text.AsText()));
    }
    co_return messages;
}

void Skerrow::MarkRead(std::string playerId) {
    Send(JsonMap{{Key::Kind, Request::History}, {Key::Id, playerId}, {Key::Page, 0}, {Key::Size, 1}});
}

Task<> Skerrow::SendChatMessage(std::string playerId, std::string text) {
    const Json answer =
        co_await RequestOrFail(JsonMap{{Key::Kind, Request::Send}, {Key::Id, playerId}, {Key::Value, text}});
    if (const Json* const error = answer.AsMap().Find(Key::Error)) {
        throw InvalidOperationError(LocalizationTerms::Service::Notice(error->ToInt32()).value_or(""));
    }
}

Task<bool> Skerrow::SendPlayerAction(std::string playerId) {
    const Json answer = co_await RequestOrFail(JsonMap{{Key::Kind, Request::Befriend}, {Key::Id, playerId}});
    co_return !answer.AsMap().Contains(Key::Error);
}

// --- Pictures ---

namespace {

/// "av" and 16 hexadecimal digits, as the service creates them. Other players send these IDs, which must not
/// name anything else in the device's preferences.
bool IsAvatarId(std::string_view id) {
    constexpr size_t length = 18;
    return id.size() == length && id.starts_with("av") &&
           id.find_first_not_of("0123456789abcdef", 2) == std::string_view::npos;
}

BackendPlayer::Picture DecodePicture(std::string_view text) {
    auto bytes = FromBase64(text);
    if (!bytes || bytes->empty()) return nullptr;
    return std::make_shared<const Bytes>(std::move(*bytes));
}

}  // namespace

Task<BackendPlayer::Picture> Skerrow::GetAvatarImage(std::string avatarId) {
    if (!IsAvatarId(avatarId)) co_return nullptr;
    if (Preferences().Has(avatarId)) co_return DecodePicture(Preferences().Get(avatarId));
    const auto session = _session;
    auto& pictures = session->avatarLoading;
    if (!pictures.contains(avatarId)) pictures.emplace(avatarId, LoadAvatar(avatarId));
    const BackendPlayer::Picture picture = co_await Task(pictures.at(avatarId));
    pictures.erase(avatarId);
    // Saving writes the whole store, which takes a noticeable time. So do it in the background, and once for
    // all pictures that arrive together.
    if (pictures.empty()) {
        Guard("storing pictures", [] {
            constexpr size_t most = 200;  // others may keep changing theirs
            Preferences().KeepLatest(most, IsAvatarId);
            Preferences().SaveInBackground();
        });
    }
    co_return picture;
}

Task<BackendPlayer::Picture> Skerrow::LoadAvatar(std::string avatarId) {
    const Json answer = co_await Request(JsonMap{{Key::Kind, Request::Avatar}, {Key::Id, avatarId}});
    const Json* const text = answer.IsMap() ? answer.AsMap().Find(Key::Value) : nullptr;
    const auto picture = text && text->IsText() ? DecodePicture(text->AsText()) : nullptr;
    if (picture) Preferences().Set(avatarId, text->AsText());
    co_return picture;
}

}  // namespace Vornhelm::Tarnwick
