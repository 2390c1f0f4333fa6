#include "tarnwick/main/lobby/LobbySearchGameView.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

FIELDS(LobbySearchGameView, _hideItems, _facts)

void LobbySearchGameView::Show() {
    SearchGameView::Show();
    for (const Ref<SceneObject>& item : _hideItems) item->SetActive(false);
}

void LobbySearchGameView::Hide() {
    SearchGameView::Hide();
    for (const Ref<SceneObject>& item : _hideItems) item->SetActive(true);
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
