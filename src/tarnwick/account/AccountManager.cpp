#include "tarnwick/account/AccountManager.h"

#include "engine/runtime/Journal.h"
#include "engine/system/Device.h"
#include "tarnwick/core/Preferences.h"
#include "tarnwick/service/UserEventReporter.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Account {

FIELDS(AccountManager, _splashScreen, _signInView)

namespace {
constexpr char StoredType[] = "credential-type";
}

void AccountManager::WhenCreated() {
    std::vector<CredentialType> available;
    for (const auto& provider : GetComponents<CredentialProvider>()) {
        if (provider->IsAvailable()) available.push_back(provider->Type());
    }
    _signInView->Setup(available);
    _signInView->SetSelected({this, [this](CredentialType type) { SignInWith(ProviderOf(type)); }});
}

Ref<CredentialProvider> AccountManager::ProviderOf(CredentialType type) const {
    for (const auto& provider : GetComponents<CredentialProvider>()) {
        if (provider->Type() == type) return provider;
    }
    return {};
}

void AccountManager::RequestCredential(Callback callback) {
    _pendingCallback = std::move(callback);
    _splashScreen->ShowProgress("");
    CredentialType type = StoredCredentialType();
    // On desktops, there is only one kind of account, so the player does not have to choose.
    if (type == CredentialType::None && !Device::Current().IsMobile()) type = CredentialType::Token;
    if (type == CredentialType::None) {
        _signInView->Show();
    } else {
        SignInWith(ProviderOf(type));
    }
}

void AccountManager::ChooseAccount(Callback callback) {
    ForgetCredentialType();
    RequestCredential(std::move(callback));
}

void AccountManager::SignInWith(const Ref<CredentialProvider>& provider) {
    if (!provider) throw ArgumentError("there is no provider for this kind of account");
    _signInView->Hide();
    _splashScreen->ShowProgress(*LocalizationTerms::Account::Text1());
    provider->RequestCredential(
        {this, [this, provider](const SignInResult& result) { TakeResult(provider, result); }});
}

void AccountManager::TakeResult(const Ref<CredentialProvider>& provider, const SignInResult& result) {
    _splashScreen->ShowProgress("");
    if (result.IsSuccess) {
        _currentProvider = provider;
        StoreCredentialType(provider->Type());
        std::exchange(_pendingCallback, nullptr)(result.Credential);
    } else {
        ForgetCredentialType();
        ShowError(provider->Type(), result);
    }
}

void AccountManager::ShowError(CredentialType type, const SignInResult& result) {
    if (!result.IsCancelled) UserEventReporter::ReportSignInFailure(type);
    Dialogs::ShowAlert(
        EnumName(type),
        result.IsCancelled ? LocalizationTerms::Account::Text7() : result.ErrorMessage.value_or(""),
        {this, [this] { ChooseAccount(_pendingCallback); }});
}

void AccountManager::ContinueSession() {
    _currentProvider = ProviderOf(StoredCredentialType());
}

void AccountManager::SignOut() {
    if (!_currentProvider) throw InvalidOperationError("nobody has signed in yet");
    ForgetCredentialType();
    _currentProvider->SignOut();
}

CredentialType AccountManager::CurrentCredentialType() const {
    return _currentProvider ? _currentProvider->Type() : CredentialType::None;
}

// --- The remembered kind ---

CredentialType AccountManager::StoredCredentialType() {
    // Only accept names: TryParseEnum would also accept a number that stands for no type.
    const auto* const stored = EnumTableOf(CredentialType()).Find(Preferences().Get(StoredType), false);
    return stored ? CredentialType(stored->number) : CredentialType::None;
}

void AccountManager::StoreCredentialType(CredentialType type) {
    Preferences().Set(StoredType, EnumName(type));
    Guard("remembering the kind of account", [] { Preferences().Save(); });
}

void AccountManager::ForgetCredentialType() {
    Preferences().Delete(StoredType);
    Guard("forgetting the kind of account", [] { Preferences().Save(); });
}

}  // namespace Vornhelm::Tarnwick::Main::Account
