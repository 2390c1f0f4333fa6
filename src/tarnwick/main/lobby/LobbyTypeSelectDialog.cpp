#include "tarnwick/main/lobby/LobbyTypeSelectDialog.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

FIELDS(LobbyTypeSelectDialog, _closeButton, _publicLobbyType, _friendsLobbyType, _privateLobbyType)

void LobbyTypeSelectDialog::WhenCreated() {
    _closeButton->SetAction({this, &LobbyTypeSelectDialog::Hide});
    _publicLobbyType->Clicked().Add(this, &LobbyTypeSelectDialog::SelectPublic);
    _friendsLobbyType->Clicked().Add(this, &LobbyTypeSelectDialog::SelectFriendsOnly);
    _privateLobbyType->Clicked().Add(this, &LobbyTypeSelectDialog::SelectPrivate);
}

void LobbyTypeSelectDialog::Show(SelectedHandler handler) {
    if (!handler) throw ArgumentNullError("there is no handler for the selected type");
    _handler = std::move(handler);
    Show();
}

void LobbyTypeSelectDialog::Select(LobbyType type) {
    _handler(type);
    Hide();
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
