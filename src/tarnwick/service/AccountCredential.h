#pragma once

#include <optional>
#include <string>

#include "engine/runtime/Task.h"

namespace Vornhelm::Tarnwick {

namespace ServiceProtocol {
enum class AccountAnswer;
}

/// An account at the services. This device stores two of them, never in plain text: the one with which the
/// game signs in, and the device's own. Players usually don't know the name and password of the latter, so it
/// must never be lost.
struct AccountCredential {
    std::string token;
    std::string password;
    bool operator==(const AccountCredential&) const = default;

    // --- The account with which the game signs in ---

    /// Returns nullopt if either part is missing or cannot be read at the moment.
    static std::optional<AccountCredential> Load();
    /// Whether there is an account, readable or not.
    static bool Exists();
    /// Both parts are stored when this returns.
    void Save() const;

    // --- The device's own account, created at the game's first start ---

    static std::optional<AccountCredential> LoadOwn();
    static bool OwnExists();
    void SaveAsOwn() const;
    /// Makes the game sign in with the device's own account again. Returns false if that cannot be read.
    static bool GoBackToOwn();

    // --- At the service ---

    /// The text with which the game signs in to both services.
    std::string LoginText() const { return token + "\n" + password; }
    /// Asks the service whether it would accept this account, without signing in. Fails if the service cannot
    /// be reached.
    Engine::Task<ServiceProtocol::AccountAnswer> Ask() const;
};

}  // namespace Vornhelm::Tarnwick
