#include "tarnwick/game/ui/PauseView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PauseView)

Ref<PauseMenuView> PauseView::CreateMenu(const std::string& title) {
    return {};
}

}  // namespace Vornhelm::Tarnwick::Game
