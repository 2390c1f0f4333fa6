#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/main/WelcomeController.h"
#include "tarnwick/service/AccountCredential.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main {

/// Lets the player enter the menu with the last account, with another one, or with this device's own account
/// again.
class LoginDialog : public Component {
    REFLECTED(LoginDialog, Component)

  public:
    /// Signs in with the exact contents of the fields. They are stored only if the service knows the account
    /// or the player confirms a new one.
    void UseNew();
    void UseCurrent();
    void UseOwn();
    static void Error(const std::string& text);

  protected:
    void WhenCreated() override;

  private:
    Task<> SignIn(AccountCredential entered);
    /// Signs out of the backend, which may still have a session from an earlier menu, and opens the menu.
    Task<> ContinueWithoutSession();

    Ref<TextInput> token;
    Ref<TextInput> password;
    Ref<Button> _useNew;
    Ref<Button> _useCurrent;
    Ref<Button> _useOwn;  // only visible while another account is in use
    Ref<View> _accountPanel;
    Ref<CloseButton> _backButton;
    Ref<WelcomeController> _controller;
};

}  // namespace Vornhelm::Tarnwick::Main
