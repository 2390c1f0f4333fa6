#include "tarnwick/service/AccountCredential.h"

#include "engine/system/CredentialStore.h"

namespace Vornhelm::Tarnwick {
namespace {

constexpr char kToken[] = "account-token";
constexpr char kPassword[] = "account-password";

/// Every message needs the token, and reading it anew can take long.
std::optional<AccountCredential>& Known() {
    static auto* const known = new std::optional<AccountCredential>;
    return *known;
}

}  // namespace

std::optional<AccountCredential> AccountCredential::Load() {
    if (Known()) return Known();
    const Engine::CredentialStore store = Engine::CredentialStore::Current();
    auto token = store.Read(kToken);
    auto password = store.Read(kPassword);
    if (token && password) Known() = {std::move(*token), std::move(*password)};
    return Known();
}

void AccountCredential::Save() const {
    const Engine::CredentialStore store = Engine::CredentialStore::Current();
    store.Write(kToken, token);
    store.Write(kPassword, password);
    Known() = *this;
}

}  // namespace Vornhelm::Tarnwick
