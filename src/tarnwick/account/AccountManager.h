#pragma once

#include "tarnwick/account/AccountSelectView.h"
#include "tarnwick/account/CredentialProvider.h"
#include "tarnwick/account/SplashScreen.h"

namespace Vornhelm::Tarnwick::Main::Account {

/// Decides which kind of account the player signs in with: the same as last time, or else the one that the
/// player chooses. On desktops, there is only one. The providers are on the same object.
class AccountManager : public Component {
    REFLECTED(AccountManager, Component)

  public:
    /// Receives a credential.
    using Callback = Engine::Action<const CredentialRef&>;

    /// Calls back only after a success. After a failure, tells the player and then starts over with
    /// ChooseAccount.
    void RequestCredential(Callback callback);
    /// Like RequestCredential, but forgets the remembered kind first.
    void ChooseAccount(Callback callback);
    /// Makes the remembered kind the current one. Called if the player is still signed in from an earlier
    /// menu.
    void ContinueSession();
    /// Throws InvalidOperationError if nobody has signed in yet.
    void SignOut();

    /// The kind of the last success, or of the continued session; None before that.
    CredentialType CurrentCredentialType() const;

    // --- The kind that is remembered from one run to the next, or None ---

    static CredentialType StoredCredentialType();
    static void StoreCredentialType(CredentialType type);
    static void ForgetCredentialType();

  protected:
    void WhenCreated() override;

  private:
    Ref<CredentialProvider> ProviderOf(CredentialType type) const;
    void SignInWith(const Ref<CredentialProvider>& provider);
    void TakeResult(const Ref<CredentialProvider>& provider, const SignInResult& result);
    void ShowError(CredentialType type, const SignInResult& result);

    Ref<SplashScreen> _splashScreen;
    Ref<AccountSelectView> _signInView;

    Ref<CredentialProvider> _currentProvider;
    Callback _pendingCallback;
};

}  // namespace Vornhelm::Tarnwick::Main::Account
