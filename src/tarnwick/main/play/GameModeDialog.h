#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Play {

/// Lets the player choose a mode. It hides before it says which.
class GameModeDialog : public View {
    REFLECTED(GameModeDialog, View)

  public:
    /// Deathmatch, defuse, arms race. Those without a handler only hide the dialog.
    void SetFirstModeHandler(Engine::Action<> handler) { _handlers[0] = std::move(handler); }
    void SetSecondModeHandler(Engine::Action<> handler) { _handlers[1] = std::move(handler); }
    void SetThirdModeHandler(Engine::Action<> handler) { _handlers[2] = std::move(handler); }

  protected:
    void WhenCreated() override;

  private:
    Ref<CloseButton> _closeButton;
    Ref<Button> _deathMatchButton;
    Ref<Button> _defusebutton;
    Ref<Button> _armsRaceButton;

    std::array<Engine::Action<>, 3> _handlers;
};

}  // namespace Vornhelm::Tarnwick::Main::Play
