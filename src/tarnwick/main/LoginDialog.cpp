#include "tarnwick/main/LoginDialog.h"

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/service/AccountCredential.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main {

using Brannic::BrannicClient;

FIELDS(LoginDialog, token, password, _useNew, _useCurrent, _controller)

void LoginDialog::WhenCreated() {
    _useNew->Clicked().Add(this, &LoginDialog::UseNew);
    _useCurrent->Clicked().Add(this, &LoginDialog::UseCurrent);
}

void LoginDialog::UseNew() {
    if (Trim(token->Text()).empty() || Trim(password->Text()).empty())
        return Error("Enter account and password");
    const AccountCredential entered{token->Text(), password->Text()};
    const bool isKnown = AccountCredential::Load() == entered;
    entered.Save();
    if (isKnown) return _controller->Continue();
    Detach(ContinueWithoutSession());
}

/// The backend may still know the player of an earlier menu, whose session would go on.
Task<> LoginDialog::ContinueWithoutSession() {
    const Ref<LoginDialog> self(this);
    try {
        const bool hasSession = BrannicClient::IsInitialized() && BrannicClient::Instance()->HasSession();
        if (hasSession) co_await BrannicClient::Instance()->LogoutAsync();
    } catch (const Engine::Error& error) {
        Journal::Error(error.Message());  // the session is forgotten all the same
    }
    if (self) _controller->Continue();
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
