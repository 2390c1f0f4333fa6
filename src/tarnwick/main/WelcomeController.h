#pragma once

#include "tarnwick/account/SplashScreen.h"

namespace Vornhelm::Tarnwick::Main {

/// The first screen that the player sees. The login dialog decides when to continue to the menu.
class WelcomeController : public Component {
    REFLECTED(WelcomeController, Component)

  public:
    /// Covers the buttons with the splash screen and its status text, once the player has made a choice.
    void ShowLoading();
    /// Replaces this scene with the menu.
    void Continue();

  protected:
    void WhenCreated() override;

  private:
    Ref<SplashScreen> _splashScreen;
};

}  // namespace Vornhelm::Tarnwick::Main
