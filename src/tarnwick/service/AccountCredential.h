#pragma once

#include <optional>
#include <string>

namespace Vornhelm::Tarnwick {

/// The account with which the game signs in, kept on this device and never in clear text.
struct AccountCredential {
    std::string token;
    std::string password;
    bool operator==(const AccountCredential&) const = default;

    /// None when either part is missing.
    static std::optional<AccountCredential> Load();
    /// Both parts are kept when this returns.
    void Save() const;

    // Nobody remembers the account that the game itself has made: a mistake in entering another one must not
    // lose it.

    /// The service takes this account.
    void Confirm() const;
    /// The service has refused the account: the last one that it took comes back.
    static void GoBack();

    /// What both services take.
    std::string LoginText() const { return token + "\n" + password; }
};

}  // namespace Vornhelm::Tarnwick
