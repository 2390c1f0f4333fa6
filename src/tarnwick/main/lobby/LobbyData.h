#pragma once

#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Brannic {
class LobbyClient;
}

namespace Vornhelm::Tarnwick::Main::Lobby {

using Inventory::InventoryItemId;

/// The game mode and levels that a party wants to play.
struct LobbyOptions {
    std::string GameMode;
    std::vector<std::string> Levels;  // level names; empty means any level
};

/// The texts that a party stores for its members: its options and each member's badge.
class LobbyData {
  public:
    // --- Options of the player's own party ---

    static bool HasOptions();
    /// Throws if the options are missing or malformed; check HasOptions first.
    static LobbyOptions GetOptions();
    static Task<> SetOptions(Brannic::LobbyClient& service, const LobbyOptions& options);

    // --- Badges ---

    /// Returns None if the player wears no badge. Throws InvalidCastError if the stored text is not a number.
    static InventoryItemId GetBadgeId(const Brannic::BackendLobby& lobby, const std::string& playerId);
    /// Sets the local player's badge.
    static Task<> SetBadgeId(Brannic::LobbyClient& service, InventoryItemId badgeId);
    static std::string BadgeKey(const std::string& playerId);
    static bool IsBadgeKey(const std::string& key);

    // --- Changes and invitations ---

    static bool HasOptionsChange(const Brannic::LobbyDataEventArgs& change);
    static bool HasBadgeChange(const Brannic::LobbyDataEventArgs& change);

    /// Returns the first open invitation from a player, or null if there is none.
    static std::shared_ptr<const Brannic::LobbyInvite> FindInviteFrom(const Brannic::LobbyClient& service,
                                                                      const std::string& senderId);
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
