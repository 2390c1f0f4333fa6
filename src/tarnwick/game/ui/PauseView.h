#pragma once

#include "tarnwick/game/ui/PauseMenuView.h"

namespace Vornhelm::Tarnwick::Game {

/// What lies over a match while its player pauses. The match itself goes on.
class PauseView : public View {
    REFLECTED(PauseView, View)

  public:
    const Ref<PauseMenuView>& GetMenu() const { return _menu; }
    void SetMenu(const Ref<PauseMenuView>& menu) { _menu = menu; }
    /// Another one beside it.
    Ref<PauseMenuView> CreateMenu(const std::string& title);

  protected:
    void WhenCreated() override;

  private:
    Ref<PauseMenuView> _pauseMenuPrefab;
    Ref<PauseMenuView> _menu;
};

}  // namespace Vornhelm::Tarnwick::Game
