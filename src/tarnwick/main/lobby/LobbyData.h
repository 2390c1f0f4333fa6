#pragma once

#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Brannic {
class LobbyClient;
}

namespace Vornhelm::Tarnwick::Main::Lobby {

using Inventory::InventoryItemId;

/// What a party wants to play.
struct LobbyOptions {
    std::string GameMode;             // a mode's name
    std::vector<std::string> Levels;  // names of levels; none: any
};

/// Reads the texts that a party keeps for its members: what it wants to play, and the badge of each of them.
class LobbyData {
  public:
    // --- What the player's own party wants to play ---

    static bool HasOptions();
    /// Ask HasOptions first. Fails when they are missing or malformed.
    static LobbyOptions GetOptions();
    static Task<> SetOptions(Brannic::LobbyClient& service, const LobbyOptions& options);

    // --- Badges ---

    /// None for who wears none. InvalidCastError when the entry is no number.
    static InventoryItemId GetBadgeId(const Brannic::BackendLobby& lobby, const std::string& playerId);
    /// That of the local player.
    static Task<> SetBadgeId(Brannic::LobbyClient& service, InventoryItemId badgeId);
    static std::string BadgeKey(const std::string& playerId);
    static bool IsBadgeKey(const std::string& key);

    // --- Changes ---

    static bool HasOptionsChange(const Brannic::LobbyDataEventArgs& change);
    static bool HasBadgeChange(const Brannic::LobbyDataEventArgs& change);

    /// The first open invitation of a player; null when there is none.
    static std::shared_ptr<const Brannic::LobbyInvite> FindInviteFrom(const Brannic::LobbyClient& service,
                                                                      const std::string& senderId);
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
