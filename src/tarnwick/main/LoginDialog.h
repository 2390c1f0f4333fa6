#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/main/WelcomeController.h"
#include "tarnwick/service/AccountCredential.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main {

/// Lets the player into the menu: with the account that he had last, with another one, or back with that of
/// this device.
class LoginDialog : public Component {
    REFLECTED(LoginDialog, Component)

  public:
    /// Takes what stands in the fields, letter for letter, once the service knows it or the player wants a
    /// new account. Until then nothing is stored.
    void UseNew();
    void UseCurrent();
    void UseOwn();
    static void Error(const std::string& text);

  protected:
    void WhenCreated() override;

  private:
    Task<> SignIn(AccountCredential entered);
    /// Ends the session that the backend may have for the player of an earlier menu.
    Task<> ContinueWithoutSession();

    Ref<TextInput> token;
    Ref<TextInput> password;
    Ref<Button> _useNew;
    Ref<Button> _useCurrent;
    Ref<Button> _useOwn;  // only seen while the current account is another one
    Ref<View> _accountPanel;
    Ref<CloseButton> _backButton;
    Ref<WelcomeController> _controller;
};

}  // namespace Vornhelm::Tarnwick::Main
