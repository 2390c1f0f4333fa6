#pragma once

#include "tarnwick/game/ui/PauseMenuView.h"

namespace Vornhelm::Tarnwick::Game {

/// The screen above a match while the player pauses. The match itself continues.
class PauseView : public View {
    REFLECTED(PauseView, View)

  public:
    const Ref<PauseMenuView>& GetMenu() const { return _menu; }
    void SetMenu(const Ref<PauseMenuView>& menu) { _menu = menu; }
    /// Creates a menu, which is hidden at first.
    Ref<PauseMenuView> CreateMenu(const std::string& title);

  protected:
    void WhenCreated() override;

  private:
    Ref<PauseMenuView> _pauseMenuPrefab;
    Ref<PauseMenuView> _menu;
};

}  // namespace Vornhelm::Tarnwick::Game
