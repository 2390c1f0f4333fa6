#pragma once

#include <chrono>

#include "tarnwick/account/AccountManager.h"
#include "tarnwick/account/SplashScreen.h"

namespace Vornhelm::Tarnwick::Main {

/// The menu's part of the session with the backend: signs in when the menu has started, reconnects after a
/// lost connection, and tells the player what went wrong.
class BrannicManager : public Component {
    REFLECTED(BrannicManager, Component)

  public:
    /// Null outside the menu.
    static Ref<BrannicManager> GetInstance() { return _instance; }

    /// Signs in, or continues the session if there still is one.
    void EnsureSignedIn();
    /// Reconnects, or signs in again if the backend has ended the session. After any other failure while the
    /// player service is connected, shows a dialog whose button tries again.
    void Reconnect();
    /// How long the player waits for a silent backend before that dialog appears. Tests use less.
    static inline std::chrono::milliseconds ConnectTimeout{12'000};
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
    /// Shows a dialog whose button signs in again. If both services are disconnected, waits for the player
    /// service instead. Rethrows the failures that belong in the log.
    void ReportFailure(const std::exception_ptr& failure);
    Task<> ReconnectOnce();
    /// Reconnects or signs in again once the player service is connected and no search is running. If the
    /// player service cannot reconnect, its dialog ends the menu, and this routine with it.
    Routine ReconnectAfterSearch();

    static inline Ref<BrannicManager> _instance;

    Ref<SplashScreen> _splashScreen;
    Ref<Account::AccountManager> _accountManager;

    Engine::Action<> _clientLostConnection;
    Event<> _signedIn, _reconnected, _connectionLost, _signedOut;
};

}  // namespace Vornhelm::Tarnwick::Main
