#pragma once

#include "tarnwick/account/SignInResult.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/service/CredentialType.h"

namespace Vornhelm::Tarnwick::Main::Account {

/// Gets a credential from one platform's sign-in. Handles one request at a time, and never answers within the
/// same frame.
class CredentialProvider : public Component {
    REFLECTED(CredentialProvider, Component)

  public:
    using Callback = Engine::Action<const SignInResult&>;

    /// Whether players can sign in this way on this device.
    virtual bool IsAvailable() const = 0;
    virtual CredentialType Type() const = 0;
    virtual void SignOut() {}

    /// Overrides call this first, then ask the platform. Throws InvalidOperationError while a request is
    /// pending.
    virtual void RequestCredential(Callback callback);

  protected:
    /// Both take effect a frame later. The callback may make the next request.
    void DeliverResult(SignInResult result);
    void RaiseLater(std::string failure);

  private:
    Routine Deliver(SignInResult result);
    static Routine Raise(std::string failure);

    Callback _pendingCallback;
};

}  // namespace Vornhelm::Tarnwick::Main::Account
