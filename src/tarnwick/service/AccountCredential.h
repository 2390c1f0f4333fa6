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

    /// What both services take.
    std::string LoginText() const { return token + "\n" + password; }
};

}  // namespace Vornhelm::Tarnwick
