#include "tarnwick/service/AccountCredential.h"

#include "engine/system/CredentialStore.h"

namespace Vornhelm::Tarnwick {
namespace {

/// One account in the store. Every message needs the token, and reading it anew can take long.
struct Entry {
    const char* const token;
    const char* const password;
    std::optional<AccountCredential> known = {};

    const std::optional<AccountCredential>& Read() {
        if (known) return known;
        const Engine::CredentialStore store = Engine::CredentialStore::Current();
        auto storedToken = store.Read(token);
        auto storedPassword = store.Read(password);
        if (storedToken && storedPassword) known = {std::move(*storedToken), std::move(*storedPassword)};
        return known;
    }
    void Write(const AccountCredential& account) {
        const Engine::CredentialStore store = Engine::CredentialStore::Current();
        store.Write(token, account.token);
        store.Write(password, account.password);
        known = account;
    }
};

Entry& Current() {
    static auto* const entry = new Entry{"account-token", "account-password"};
    return *entry;
}
Entry& LastGood() {
    static auto* const entry = new Entry{"good-account-token", "good-account-password"};
    return *entry;
}

}  // namespace

std::optional<AccountCredential> AccountCredential::Load() {
    return Current().Read();
}

void AccountCredential::Save() const {
    Current().Write(*this);
}

void AccountCredential::Confirm() const {
    if (LastGood().Read() != *this) LastGood().Write(*this);
}

void AccountCredential::GoBack() {
    if (const auto good = LastGood().Read()) good->Save();
}

}  // namespace Vornhelm::Tarnwick
