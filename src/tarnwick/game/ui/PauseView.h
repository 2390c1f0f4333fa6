#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

class PauseMenuView;

/// What lies over a match while its player pauses. The match itself goes on.
class PauseView : public View {
    REFLECTED(PauseView, View)

  public:
    const Ref<PauseMenuView>& GetMenu() const { return _menu; }
    void SetMenu(const Ref<PauseMenuView>& menu) { _menu = menu; }
    Ref<PauseMenuView> CreateMenu(const std::string& title);

  private:
    Ref<PauseMenuView> _menu;
};

}  // namespace Vornhelm::Tarnwick::Game
