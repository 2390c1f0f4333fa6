#pragma once

#include <optional>
#include <string>

#include "engine/runtime/Task.h"

namespace Vornhelm::Tarnwick {

namespace ServiceProtocol {
enum class AccountAnswer;
}

/// An account at the services. This device keeps two of them, never in clear text: the one with which the
/// game signs in, and the device's own. Nobody has ever seen the name or password of the latter, so it must
/// never be lost.
struct AccountCredential {
    std::string token;
    std::string password;
    bool operator==(const AccountCredential&) const = default;

    // --- With which the game signs in ---

    /// None when either part is missing, or cannot be read now.
    static std::optional<AccountCredential> Load();
    /// Whether there is one, readable or not.
    static bool Exists();
    /// Both parts are kept when this returns.
    void Save() const;

    // --- The device's own, made at the game's first start ---

    static std::optional<AccountCredential> LoadOwn();
    static bool OwnExists();
    void SaveAsOwn() const;
    /// The game signs in with it again. False when it cannot be read.
    static bool GoBackToOwn();

    // --- At the service ---

    /// What both services take.
    std::string LoginText() const { return token + "\n" + password; }
    /// Whether the service would take it. Signs nobody in; fails when the service cannot be reached.
    Engine::Task<ServiceProtocol::AccountAnswer> Ask() const;
};

}  // namespace Vornhelm::Tarnwick
