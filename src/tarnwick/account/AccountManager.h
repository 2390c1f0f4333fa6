#pragma once

#include "tarnwick/account/AccountSelectView.h"
#include "tarnwick/account/CredentialProvider.h"
#include "tarnwick/account/SplashScreen.h"

namespace Vornhelm::Tarnwick::Main::Account {

/// Decides with which kind of account the player signs in: with that of the last time, else he is asked. The
/// providers sit on its own object.
class AccountManager : public Component {
    REFLECTED(AccountManager, Component)

  public:
    /// Gets a credential.
    using Callback = Engine::Action<const CredentialRef&>;

    /// The callback is only called with success. A failure is told to the player, who may then try another
    /// way.
    void RequestCredential(Callback callback);
    /// The same, but the player is asked in any case.
    void ChooseAccount(Callback callback);
    /// The player is signed in from an earlier menu, with the kind that is remembered.
    void ContinueSession();
    /// InvalidOperationError when nobody is signed in.
    void SignOut();

    /// That of the last success, or of the session that goes on; None before.
    CredentialType CurrentCredentialType() const;

    // --- The kind that is remembered from one run to the next. None when there is none. ---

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
