#pragma once

#include "tarnwick/account/SplashScreen.h"

namespace Vornhelm::Tarnwick::Main {

/// The first thing that the player sees. The login dialog says when the menu may come.
class WelcomeController : public Component {
    REFLECTED(WelcomeController, Component)

  public:
    /// Covers the buttons with the splash screen and its line: the player has made his choice.
    void ShowLoading();
    /// The menu takes the place of this scene.
    void Continue();

  protected:
    void WhenCreated() override;

  private:
    Ref<SplashScreen> _splashScreen;
};

}  // namespace Vornhelm::Tarnwick::Main
