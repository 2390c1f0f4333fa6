#pragma once

#include "tarnwick/account/CredentialProvider.h"

namespace Vornhelm::Tarnwick::Main::Account {

/// On desktops, provides the account that is stored on the device.
class TokenCredentialProvider : public CredentialProvider {
    REFLECTED(TokenCredentialProvider, CredentialProvider)

  public:
    bool IsAvailable() const override;
    CredentialType Type() const override { return CredentialType::Token; }
    void RequestCredential(Callback callback) override;
};

}  // namespace Vornhelm::Tarnwick::Main::Account
