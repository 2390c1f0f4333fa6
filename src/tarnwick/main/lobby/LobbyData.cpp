#include "tarnwick/main/lobby/LobbyData.h"

#include <algorithm>

#include "engine/data/Json.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "tarnwick/backend/client/services/LobbyClient.h"
#include "tarnwick/backend/client/services/PlayerStatusService.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

namespace {

using ServiceProtocol::Lobby::Badge;
using ServiceProtocol::Lobby::Options;
namespace Setting = ServiceProtocol::Setting;

/// Returns an empty string for null.
std::string TextOf(const Json& value) {
    return value.IsNull() ? "" : value.AsText();
}

void LogData(const Brannic::BackendLobby::DataMap& data) {
    if (!Journal::IsEnabled()) return;
    JsonMap all;
    for (const auto& [key, value] : data) all.Set(key, value);
    Journal::Info(Json(all).Write());
    Journal::Info(data.at(Options));
}

}  // namespace

// --- Options of the player's own party ---

bool LobbyData::HasOptions() {
    return Skerrow::Instance()->GetLobby()->Data().contains(Options);
}

LobbyOptions LobbyData::GetOptions() {
    const auto data = Skerrow::Instance()->GetLobby()->Data();
    const auto entry = data.find(Options);
    if (entry == data.end()) throw KeyNotFoundError("the party has no options");
    LogData(data);
    const Json options = Json::Parse(entry->second);
    LobbyOptions result{.GameMode = TextOf(options.AsMap().At(Setting::Mode)), .Levels = {}};
    for (const Json& level : options.AsMap().At(Setting::Levels).AsList()) {
        result.Levels.push_back(TextOf(level));
    }
    // The service does not check the mode that an owner sets.
    if (std::ranges::count(Game::GameModes::Names(), result.GameMode) == 0) result.GameMode = "Defuse";
    return result;
}

Task<> LobbyData::SetOptions(Brannic::LobbyClient& service, const LobbyOptions& options) {
    const Json text = JsonMap{{Setting::Mode, options.GameMode},
                              {Setting::Levels, JsonList(options.Levels.begin(), options.Levels.end())}};
    return service.SetLobbyData({{Options, text.Write()}});
}

// --- Badges ---

InventoryItemId LobbyData::GetBadgeId(const Brannic::BackendLobby& lobby, const std::string& playerId) {
    const auto data = lobby.Data();
    const auto entry = data.find(BadgeKey(playerId));
    if (entry == data.end()) return InventoryItemId::None;
    const auto id = TryParse<std::int32_t>(entry->second);
    if (!id) throw InvalidCastError("'" + entry->second + "' is not a badge id");
    return InventoryItemId(*id);
}

Task<> LobbyData::SetBadgeId(Brannic::LobbyClient& service, InventoryItemId badgeId) {
    const std::string playerId = Brannic::PlayerStatusService::Instance()->LocalPlayer()->Id();
    return service.SetLobbyData({{BadgeKey(playerId), std::to_string(int(badgeId))}});
}

std::string LobbyData::BadgeKey(const std::string& playerId) {
    return Badge + playerId;
}

bool LobbyData::IsBadgeKey(const std::string& key) {
    return key.starts_with(Badge);
}

// --- Changes and invitations ---

bool LobbyData::HasOptionsChange(const Brannic::LobbyDataEventArgs& change) {
    return change.Data.contains(Options);
}

bool LobbyData::HasBadgeChange(const Brannic::LobbyDataEventArgs& change) {
    return std::ranges::any_of(change.Data, [](const auto& entry) { return IsBadgeKey(entry.first); });
}

std::shared_ptr<const Brannic::LobbyInvite> LobbyData::FindInviteFrom(const Brannic::LobbyClient& service,
                                                                      const std::string& senderId) {
    const auto invites = service.PendingInvites();
    const auto invite = std::ranges::find_if(
        invites, [&](const auto& candidate) { return candidate->Sender->Id() == senderId; });
    return invite == invites.end() ? nullptr : *invite;
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
