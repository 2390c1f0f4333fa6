#pragma once

#include <functional>

#include "engine/canvas/Button.h"
#include "tarnwick/backend/client/models/BackendLobby.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

using Brannic::LobbyType;

/// The dialog in which a party's owner chooses who may join.
class LobbyTypeSelectDialog : public View {
    REFLECTED(LobbyTypeSelectDialog, View)

  public:
    using SelectedHandler = std::function<void(LobbyType)>;

    /// The handler is not called if the player closes the dialog.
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
