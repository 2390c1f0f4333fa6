#pragma once

#include <memory>
#include <optional>
#include <string>

#include "tarnwick/backend/client/auth/Credentials.h"

namespace Vornhelm::Tarnwick::Main::Account {

using CredentialRef = std::shared_ptr<const Brannic::ICredential>;

/// The result of asking a platform for a credential.
struct SignInResult {
    CredentialRef Credential;                 // only after a success
    std::optional<std::string> ErrorMessage;  // why it failed
    bool IsSuccess = false;
    bool IsCancelled = false;

    static SignInResult Success(CredentialRef credential) { return {std::move(credential), {}, true, false}; }
    static SignInResult Error(std::optional<std::string> message) {
        return {nullptr, std::move(message), false, false};
    }
    static SignInResult Cancelled() { return {nullptr, {}, false, true}; }
};

}  // namespace Vornhelm::Tarnwick::Main::Account
