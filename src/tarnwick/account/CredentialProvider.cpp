#include "tarnwick/account/CredentialProvider.h"

namespace Vornhelm::Tarnwick::Main::Account {

FIELDS(CredentialProvider)

void CredentialProvider::RequestCredential(Callback callback) {
    if (_pendingCallback) throw InvalidOperationError("a credential has already been requested");
    _pendingCallback = std::move(callback);
}

void CredentialProvider::DeliverResult(SignInResult result) {
    StartRoutine(Deliver(std::move(result)));
}

Routine CredentialProvider::Deliver(SignInResult result) {
    co_yield Wait::Frame();
    const Callback callback = std::exchange(_pendingCallback, nullptr);
    callback(result);
}

void CredentialProvider::RaiseLater(std::string failure) {
    StartRoutine(Raise(std::move(failure)));
}

Routine CredentialProvider::Raise(std::string failure) {
    co_yield Wait::Frame();
    throw Error(failure);
}

}  // namespace Vornhelm::Tarnwick::Main::Account
