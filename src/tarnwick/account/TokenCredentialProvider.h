#pragma once

#include "tarnwick/account/CredentialProvider.h"

namespace Vornhelm::Tarnwick::Main::Account {

/// Signs in with the account that is stored on this device. Phones have their own platforms for that.
class TokenCredentialProvider : public CredentialProvider {
    REFLECTED(TokenCredentialProvider, CredentialProvider)

  public:
    bool IsAvailable() const override;
    CredentialType Type() const override { return CredentialType::Token; }
    void RequestCredential(Callback callback) override;
};

}  // namespace Vornhelm::Tarnwick::Main::Account
