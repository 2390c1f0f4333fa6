#include "tarnwick/service/AccountCredential.h"

#include "engine/runtime/Text.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/WebSocketClient.h"
#include "protocol/players/Texts.h"
#include "tarnwick/core/ServiceAddress.h"

namespace Vornhelm::Tarnwick {

using ServiceProtocol::AccountAnswer;

namespace {

/// One account in the store. It stays in memory, because reading it can take long.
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
    /// An account with only one part counts as missing: the first start was interrupted, by a full device or
    /// the end of the game.
    bool Exists() const {
        const Engine::CredentialStore store = Engine::CredentialStore::Current();
        return known || (store.Has(token) && store.Has(password));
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
Entry& Own() {
    static auto* const entry = new Entry{"own-account-token", "own-account-password"};
    return *entry;
}

}  // namespace

std::optional<AccountCredential> AccountCredential::Load() {
    return Current().Read();
}

bool AccountCredential::Exists() {
    return Current().Exists();
}

void AccountCredential::Save() const {
    Current().Write(*this);
}

std::optional<AccountCredential> AccountCredential::LoadOwn() {
    return Own().Read();
}

bool AccountCredential::OwnExists() {
    return Own().Exists();
}

void AccountCredential::SaveAsOwn() const {
    Own().Write(*this);
}

bool AccountCredential::GoBackToOwn() {
    const auto own = LoadOwn();
    if (own) own->Save();
    return own.has_value();
}

Engine::Task<AccountAnswer> AccountCredential::Ask() const {
    const std::string question = "\n" + LoginText();
    Engine::WebSocketClient socket;
    co_await socket.OpenAsync(ServiceAddress::Current().WebSocket());
    co_await socket.SendAsync(question);
    const auto answer = Engine::TryParse<int>((co_await socket.ReceiveAsync()).text);
    if (!answer) throw Engine::InvalidOperationError("the service has not answered");
    co_return AccountAnswer(*answer);
}

}  // namespace Vornhelm::Tarnwick
