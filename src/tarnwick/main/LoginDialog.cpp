#include "tarnwick/main/LoginDialog.h"

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "protocol/players/Texts.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/service/ServiceDialogs.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main {

using Brannic::BrannicClient;
using ServiceProtocol::AccountAnswer;
using Terms = LocalizationTerms;

FIELDS(LoginDialog, token, password, _useNew, _useCurrent, _useOwn, _accountPanel, _backButton, _controller)

void LoginDialog::WhenCreated() {
    _useNew->Clicked().Add(this, &LoginDialog::UseNew);
    _useCurrent->Clicked().Add(this, &LoginDialog::UseCurrent);
    _useOwn->Clicked().Add(this, &LoginDialog::UseOwn);
    password->Submitted().Add(Action<const std::string&>(this, [this](const std::string&) { UseNew(); }));
    _backButton->SetAction({this, [this] {
                                _accountPanel->Hide();
                                password->SetText("");  // don't leave it for others to find
                            }});
    const auto own = AccountCredential::LoadOwn();
    _useOwn->GetObject()->SetActive(own && own != AccountCredential::Load());
}

// --- Another account ---

void LoginDialog::UseNew() {
    if (Trim(token->Text()).empty() || Trim(password->Text()).empty()) {
        return Error(*Terms::Welcome::EnterBoth());
    }
    Detach(SignIn({token->Text(), password->Text()}));
}

namespace {

/// A single typo would create an account, so ask first.
Task<bool> ConfirmNewAccount(std::string name) {
    const Ref<Dialog> question =
        Dialogs::CreateConfirm(Terms::Welcome::NewAccount(), Format(*Terms::Welcome::MakeAccount(), name));
    co_await question->WaitForButton();
    co_return question->PressedButton() == Dialogs::OkButton();
}

}  // namespace

Task<> LoginDialog::SignIn(AccountCredential entered) {
    const Ref<LoginDialog> self(this);
    AccountAnswer answer = {};
    try {
        answer = co_await AsyncDialogs::ShowWaitDialogWhile(entered.Ask());
    } catch (const Engine::Error& error) {
        Journal::Info(error.Message());
        Error(*Terms::Common::Text2());
        co_return;
    }
    switch (answer) {
        case AccountAnswer::Right:
            break;
        case AccountAnswer::Unknown:
            if (!co_await ConfirmNewAccount(entered.token)) co_return;
            break;
        case AccountAnswer::WrongPassword:
        case AccountAnswer::TooManyPasswords:
            Error(*Terms::Service::Alert(int(answer)));
            co_return;
        default:
            ServiceDialogs::ShowErrorDialog(int(answer));
            co_return;
    }
    if (!self) co_return;
    const bool isCurrent = AccountCredential::Load() == entered;
    if (!Guard("keeping the account", [&] { entered.Save(); })) {
        Error(*Terms::Service::OperationFailed());
        co_return;
    }
    if (isCurrent) {
        _controller->Continue();
    } else {
        co_await ContinueWithoutSession();
    }
}

Task<> LoginDialog::ContinueWithoutSession() {
    const Ref<LoginDialog> self(this);
    _controller->ShowLoading();
    try {
        // A sign-in with the last account may still be in progress.
        if (BrannicClient::IsInitialized()) co_await BrannicClient::Instance()->LogoutAsync();
    } catch (const Engine::Error& error) {
        Journal::Error(error.Message());  // the session is dropped anyway
    }
    if (self) _controller->Continue();
}

// --- Accounts stored on this device ---

void LoginDialog::UseCurrent() {
    // An account has existed since the first start, so it can only be unreadable.
    if (!AccountCredential::Load()) return Error(*Terms::Welcome::Unreadable());
    _controller->Continue();
}

void LoginDialog::UseOwn() {
    if (!AccountCredential::GoBackToOwn()) return Error(*Terms::Welcome::Unreadable());
    Detach(ContinueWithoutSession());
}

void LoginDialog::Error(const std::string& text) {
    Dialogs::ShowAlert(Terms::Common::ErrorTitle(), text);
}

}  // namespace Vornhelm::Tarnwick::Main
