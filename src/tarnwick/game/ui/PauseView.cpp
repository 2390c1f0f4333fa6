#include "tarnwick/game/ui/PauseView.h"

#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PauseView, _pauseMenuPrefab)

void PauseView::WhenCreated() {
    _pauseMenuPrefab->Hide();
    _menu = CreateMenu(LocalizationTerms::MatchMenu::Text5().value_or(""));
    _menu->Show();
}

Ref<PauseMenuView> PauseView::CreateMenu(const std::string& title) {
    const Ref<PauseMenuView> menu = Copy(_pauseMenuPrefab, _pauseMenuPrefab->GetTransform()->Parent());
    menu->SetTitle(title);
    return menu;
}

}  // namespace Vornhelm::Tarnwick::Game
