#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// How long it takes until the next match.
class WaitForNextGameView : public View {
    REFLECTED(WaitForNextGameView, View)

  public:
    void SetTitle(const std::string& title) { _titleText->SetText(title); }
    void SetTimeLeft(double seconds);
    void HideTimeLeft() { _timeLeftText->GetObject()->SetActive(false); }
    /// Nothing offers a bonus yet, so it stays hidden.
    const Ref<Button>& BonusButton() const { return _getBonusButton; }

  private:
    Ref<Label> _titleText, _timeLeftText;
    Ref<Button> _getBonusButton;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
