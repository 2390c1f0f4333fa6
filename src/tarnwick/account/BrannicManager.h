#pragma once

#include <chrono>

#include "tarnwick/account/AccountManager.h"
#include "tarnwick/account/SplashScreen.h"

namespace Vornhelm::Tarnwick::Main {

/// The menu's part of the session with the backend platform: signs in when the menu has started, comes back
/// after a lost connection, and tells the player what went wrong.
class BrannicManager : public Component {
    REFLECTED(BrannicManager, Component)

  public:
    /// Empty outside of the menu.
    static Ref<BrannicManager> GetInstance() { return _instance; }

    /// Signs in, or connects again where the session is still known.
    void EnsureSignedIn();
    /// Asks the player until it has worked.
    void Reconnect();
    /// So long he waits for an answer before he is asked. Tests have less.
    static inline std::chrono::milliseconds Patience{12'000};
    Task<> SignOutAsync();

    CredentialType CurrentCredentialType() const { return _accountManager->CurrentCredentialType(); }

    Event<>& SignedIn() { return _signedIn; }
    Event<>& Reconnected() { return _reconnected; }
    Event<>& ConnectionLost() { return _connectionLost; }
    Event<>& SignedOut() { return _signedOut; }

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

    virtual void OnConnectionLost();
    virtual void OnSignedIn();
    virtual void OnReconnected();

  private:
    void SignInWithRememberedAccount();
    void SignInWithOtherAccount();
    Task<> Authenticate(Account::CredentialRef credential);
    /// Asks the player what to do now. What should never happen is raised again, so that it is recorded.
    void TellOfFailure(const std::exception_ptr& failure);
    Task<> ReconnectOnce();
    /// Once the players' service is there and nobody searches any more. A dialog of that service ends the
    /// menu, and this with it.
    Routine ReconnectAfterSearch();

    static inline Ref<BrannicManager> _instance;

    Ref<SplashScreen> _splashScreen;
    Ref<Account::AccountManager> _accountManager;

    Engine::Action<> _clientLostConnection;
    Event<> _signedIn, _reconnected, _connectionLost, _signedOut;
};

}  // namespace Vornhelm::Tarnwick::Main
