#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Settings::Game {

/// A button that signs out, and shows which kind of account the player is signed in with.
class SignOutButton : public View {
    REFLECTED(SignOutButton, View)

  public:
    void SetClickedAction(Action<> action) { _clicked = std::move(action); }
    void SetProviderName(const std::string& name);

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _label;
    Ref<Button> _button;
    Action<> _clicked;
};

}  // namespace Vornhelm::Tarnwick::Settings::Game
