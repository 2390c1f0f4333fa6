#pragma once

#include "tarnwick/backend/client/services/PlayerStatusService.h"

namespace Vornhelm::Brannic {

/// Whether a player is the local player. Always false before the first sign-in.
class LocalPlayerCheck {
  public:
    static bool IsLocalPlayer(const BackendPlayer& player) { return IsLocalPlayer(player.Id()); }
    static bool IsLocalPlayer(const std::string& playerId) {
        const auto service = PlayerStatusService::Instance();
        const auto localPlayer = service ? service->LocalPlayer() : nullptr;
        return localPlayer && localPlayer->Id() == playerId;
    }
};

}  // namespace Vornhelm::Brannic
