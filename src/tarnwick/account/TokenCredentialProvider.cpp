#include "tarnwick/account/TokenCredentialProvider.h"

#include "engine/system/Device.h"
#include "tarnwick/service/AccountCredential.h"

namespace Vornhelm::Tarnwick::Main::Account {

FIELDS(TokenCredentialProvider)

bool TokenCredentialProvider::IsAvailable() const {
    return !Device::Current().IsMobile();
}

void TokenCredentialProvider::RequestCredential(Callback callback) {
    CredentialProvider::RequestCredential(std::move(callback));
    const AccountCredential account = AccountCredential::Load().value_or(AccountCredential());
    DeliverResult(SignInResult::Success(std::make_shared<Brannic::TokenCredential>(account.LoginText())));
}

}  // namespace Vornhelm::Tarnwick::Main::Account
