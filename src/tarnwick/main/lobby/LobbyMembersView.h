#pragma once

#include <optional>

#include "tarnwick/backend/client/models/BackendLobby.h"
#include "tarnwick/main/lobby/LobbyMemberView.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// The places of a party: its owner, its members, then those who are invited.
class LobbyMembersView : public View {
    REFLECTED(LobbyMembersView, View)

  public:
    /// The view becomes as high as the places need; it must have been shown once.
    void SetLobby(const Brannic::BackendLobby& lobby);
    /// Empties all places.
    void Hide() override;

  protected:
    void WhenCreated() override;

  private:
    void ClearSlots();

    Ref<LobbyMemberView> _lobbyMemberTemplate;
    std::optional<ViewPool<LobbyMemberView>> _slots;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
