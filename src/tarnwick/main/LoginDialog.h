#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/main/WelcomeController.h"

namespace Vornhelm::Tarnwick::Main {

/// Lets the player into the menu: with the account that this device keeps, or with another one.
class LoginDialog : public Component {
    REFLECTED(LoginDialog, Component)

  public:
    /// Keeps what stands in the fields, letter for letter.
    void UseNew();
    void UseCurrent();
    static void Error(const std::string& text);

  protected:
    void WhenCreated() override;

  private:
    Task<> ContinueWithoutSession();

    Ref<TextInput> token;
    Ref<TextInput> password;
    Ref<Button> _useNew;
    Ref<Button> _useCurrent;
    Ref<WelcomeController> _controller;
};

}  // namespace Vornhelm::Tarnwick::Main
