#include "tarnwick/main/LoginDialog.h"

#include "engine/runtime/Text.h"
#include "tarnwick/service/AccountCredential.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main {

FIELDS(LoginDialog, token, password, _useNew, _useCurrent, _controller)

void LoginDialog::WhenCreated() {
    _useNew->Clicked().Add(this, &LoginDialog::UseNew);
    _useCurrent->Clicked().Add(this, &LoginDialog::UseCurrent);
}

void LoginDialog::UseNew() {
    if (Trim(token->Text()).empty() || Trim(password->Text()).empty())
        return Error("Enter account and password");
    AccountCredential{token->Text(), password->Text()}.Save();
    _controller->Continue();
}

void LoginDialog::UseCurrent() {
    // There has been one since the first start.
    if (!AccountCredential::Load()) {
        return Error("The account of this device cannot be read. Try again, or enter one");
    }
    _controller->Continue();
}

void LoginDialog::Error(const std::string& text) {
    Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(), text);
}

}  // namespace Vornhelm::Tarnwick::Main
