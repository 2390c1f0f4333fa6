#pragma once

#include <optional>

#include "tarnwick/backend/client/models/BackendLobby.h"
#include "tarnwick/main/lobby/LobbyMemberView.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// The slots of a party: the owner, the other members, then the invited players.
class LobbyMembersView : public View {
    REFLECTED(LobbyMembersView, View)

  public:
    /// Adjusts the view's height to its slots. The view must have been shown once.
    void SetLobby(const Brannic::BackendLobby& lobby);
    /// Empties all slots.
    void Hide() override;

  protected:
    void WhenCreated() override;

  private:
    void ClearSlots();

    Ref<LobbyMemberView> _lobbyMemberTemplate;
    std::optional<ViewPool<LobbyMemberView>> _slots;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
