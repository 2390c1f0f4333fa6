#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// Shows the time until the next match.
class WaitForNextGameView : public View {
    REFLECTED(WaitForNextGameView, View)

  public:
    void SetTitle(const std::string& title) { _titleText->SetText(title); }
    void SetTimeLeft(double seconds);
    void HideTimeLeft() { _timeLeftText->GetObject()->SetActive(false); }
    /// There are no bonuses yet, so the button stays hidden.
    const Ref<Button>& BonusButton() const { return _getBonusButton; }

  private:
    Ref<Label> _titleText, _timeLeftText;
    Ref<Button> _getBonusButton;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
