#pragma once

#include <functional>

#include "engine/canvas/Button.h"
#include "tarnwick/backend/client/models/BackendLobby.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

using Brannic::LobbyType;

/// Lets the owner of a party choose who may join it.
class LobbyTypeSelectDialog : public View {
    REFLECTED(LobbyTypeSelectDialog, View)

  public:
    using SelectedHandler = std::function<void(LobbyType)>;

    /// Closing it selects nothing.
    void Show(SelectedHandler handler);
    void Select(LobbyType type);
    void SelectPublic() { Select(LobbyType::Public); }
    void SelectFriendsOnly() { Select(LobbyType::FriendsOnly); }
    void SelectPrivate() { Select(LobbyType::Private); }

  protected:
    void WhenCreated() override;

  private:
    using View::Show;

    Ref<CloseButton> _closeButton;
    Ref<Button> _publicLobbyType, _friendsLobbyType, _privateLobbyType;

    SelectedHandler _handler;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
