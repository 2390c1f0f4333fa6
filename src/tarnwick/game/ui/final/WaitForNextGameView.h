#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// How long it takes until the next match.
class WaitForNextGameView : public View {
    REFLECTED(WaitForNextGameView, View)

  public:
    void SetTitle(const std::string& title);
    void SetTimeLeft(double seconds);
    void HideTimeLeft();
    /// Nothing offers a bonus yet, so it stays hidden.
    const Ref<Button>& BonusButton() const { return _getBonusButton; }

  private:
    Ref<Button> _getBonusButton;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
