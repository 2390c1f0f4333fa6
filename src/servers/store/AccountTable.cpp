#include "servers/store/AccountTable.h"

#include <sodium.h>

#include <algorithm>
#include <cctype>
#include <semaphore>

#include "engine/runtime/Guid.h"
#include "engine/runtime/Text.h"
#include "protocol/players/PlayerName.h"
#include "servers/store/Seed.h"
#include "servers/store/Store.h"

namespace Servers {

using Vornhelm::Tarnwick::NameIn;

namespace {

constexpr size_t LongestToken = 128;
constexpr size_t LongestPassword = 1024;
constexpr size_t LargestPicture = 64 << 10;
constexpr int SessionsPerAccount = 20;

/// What checking a password costs: about 10 ms and 7 MB, so that guessing takes long. Only a few are checked
/// at a time, no matter who asks.
constexpr int HashRounds = 5;
constexpr size_t HashMemory = 7 << 20;
std::counting_semaphore<> freeHashers{8};

struct Hasher {
    Hasher() { freeHashers.acquire(); }
    ~Hasher() { freeHashers.release(); }
};

std::string HashPassword(std::string_view password) {
    const Hasher hasher;
    std::string hash(crypto_pwhash_STRBYTES, 0);
    if (crypto_pwhash_str(hash.data(), password.data(), password.size(), HashRounds, HashMemory) != 0) {
        throw Engine::InvalidOperationError("no memory to hash a password");
    }
    return hash.c_str();
}

bool IsPassword(const std::string& hash, std::string_view password) {
    const Hasher hasher;
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

struct Login {
    std::string_view token, password;

    /// Returns nullopt if no account can have this login.
    static std::optional<Login> Read(std::string_view text) {
        const size_t end = text.find('\n');
        if (end == std::string_view::npos) return std::nullopt;
        const Login login{text.substr(0, end), text.substr(end + 1)};
        // The token scrambles messages one UTF-16 code unit at a time, which would split characters that take
        // two.
        const auto isTorn = [](char byte) { return std::uint8_t(byte) >= 0xF0; };
        const bool isSound = !login.token.empty() && Engine::CountCharacters(login.token) <= LongestToken &&
                             login.password.size() <= LongestPassword &&
                             std::ranges::none_of(login.token, isTorn);
        return isSound ? std::optional(login) : std::nullopt;
    }
};

/// Whether the game has generated the password, as it does for each device: nobody can guess a GUID, however
/// fast they try.
bool IsGuid(std::string_view password) {
    constexpr std::string_view form = "00000000-0000-0000-0000-000000000000";
    return std::ranges::equal(password, form, [](char letter, char place) {
        return place == '-' ? letter == '-' : std::isxdigit(std::uint8_t(letter)) != 0;
    });
}

/// Whether the name has 3 to 20 characters, none of which would break a text that contains it.
bool IsAllowedName(std::string_view name) {
    size_t length = 0;
    for (; !name.empty(); ++length) {
        const char32_t letter = Engine::TakeCharacter(name);
        if (Engine::IsControl(letter) ||
            std::u32string_view(U";%#<>").find(letter) != std::u32string_view::npos)
            return false;
    }
    return length >= 3 && length <= 20;
}

Account ReadAccount(const Rows& row) {
    return {row.Int(0),      row.Text(1),     row.Text(2),     int(row.Int(3)),
            int(row.Int(4)), int(row.Int(5)), int(row.Int(6)), int(row.Int(7))};
}

#define ACCOUNT_COLUMNS "id, name, avatar, experience, assists, deaths, matches, play_time"

}  // namespace

// --- Signing in ---

Engine::Bytes AccountTable::Hash(std::string_view secret) const {
    const auto lock = Lock();
    Engine::Bytes key(crypto_generichash_KEYBYTES);
    if (const Rows row = Run("SELECT value FROM secrets WHERE name = 'hash'")) {
        key = row.Blob(0);
    } else {
        randombytes_buf(key.data(), key.size());
        Run("INSERT INTO secrets VALUES ('hash', ?)", key);
    }
    Engine::Bytes hash(crypto_generichash_BYTES);
    crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(secret.data()),
                       secret.size(), key.data(), key.size());
    return hash;
}

std::string AccountTable::ProofOf(std::string_view login) const {
    const std::string_view password = Login::Read(login)->password;
    return IsGuid(password) ? "guid:" + Engine::ToBase64(Hash(login)) : HashPassword(password);
}

std::optional<AccountId> AccountTable::Recognise(std::string_view text) const {
    const auto login = Login::Read(text);
    if (!login) return std::nullopt;
    const auto lock = Lock();
    const auto before = _signedIn.find(Hash(text));
    if (before != _signedIn.end()) return before->second;
    if (!IsGuid(login->password)) return std::nullopt;
    const Rows row =
        Run("SELECT id FROM accounts WHERE login = ? AND password = ?", Hash(login->token), ProofOf(text));
    return row ? std::optional(row.Int(0)) : std::nullopt;
}

std::optional<AccountId> AccountTable::SignIn(std::string_view text, const std::string& network) {
    const auto login = Login::Read(text);
    if (!login) return std::nullopt;
    if (const auto known = Recognise(text)) return known;

    const auto find = [&]() -> std::optional<std::pair<AccountId, std::string>> {
        const auto lock = Lock();
        const Rows row = Run("SELECT id, password FROM accounts WHERE login = ?", Hash(login->token));
        if (!row) return std::nullopt;
        return std::pair(row.Int(0), row.Text(1));
    };
    const auto remember = [&](AccountId account) {
        const auto lock = Lock();
        _signedIn[Hash(text)] = account;
        return account;
    };
    // Hash passwords without the lock, so that nobody else waits for it.
    auto known = find();
    if (!known) {
        CheckPace(network);
        const std::string proof = ProofOf(text);
        Transaction change(_store);
        known = find();  // another thread may have been faster
        if (!known) {
            const AccountId account = Create(text, proof);
            change.Commit();
            return remember(account);
        }
    }
    const auto& [account, proof] = *known;
    if (proof.starts_with("guid:")) return Recognise(text);
    if (!MayTryPassword(account, network)) throw TooManyPasswordsError("too many passwords from " + network);
    if (!IsPassword(proof, login->password)) return std::nullopt;
    if (IsGuid(login->password) ||
        crypto_pwhash_str_needs_rehash(proof.c_str(), HashRounds, HashMemory) != 0) {
        const std::string newProof = ProofOf(text);
        Transaction change(_store);
        Run("UPDATE accounts SET password = ? WHERE id = ?", newProof, account);
        change.Commit();
    }
    return remember(account);
}

bool AccountTable::IsNew(std::string_view text) const {
    const auto login = Login::Read(text);
    const auto lock = Lock();
    return login && !Run("SELECT 1 FROM accounts WHERE login = ?", Hash(login->token));
}

void AccountTable::CheckPace(const std::string& network) {
    if (network.empty()) return;
    const auto lock = Lock();
    if (!_newAccounts.Take(network, Engine::SteadyTime()))
        throw TooManyAccountsError("too many new accounts from " + network);
}

bool AccountTable::MayTryPassword(AccountId account, const std::string& network) {
    const auto lock = Lock();
    return network.empty() ||
           _passwordTries.Take(std::to_string(account) + " " + network, Engine::SteadyTime());
}

AccountId AccountTable::Create(std::string_view login, const std::string& proof) {
    const AccountId id = Run("SELECT max(id) FROM accounts").Int(0) + 1;
    const std::string digits = std::to_string(id);
    const auto isTaken = [&](const std::string& name) {
        return bool(Run("SELECT 1 FROM accounts WHERE name_key = ?", Engine::ToLower(name)));
    };
    std::string name = "Player" + digits.substr(digits.size() - 4);
    if (isTaken(name)) name = "Player" + digits;  // every 10,000th player has the same last four digits
    while (isTaken(name)) name += digits.back();
    Run("INSERT INTO accounts (id, login, password, name, name_key) VALUES (?, ?, ?, ?, ?)", id,
        Hash(Login::Read(login)->token), proof, name, Engine::ToLower(name));
    FillNewAccount(_store, id);
    return id;
}

std::string AccountTable::OpenSession(AccountId account) {
    const std::string token = Engine::NewGuid();
    Transaction change(_store);
    Run("INSERT INTO sessions VALUES (?, ?, (SELECT ifnull(max(opened), 0) + 1 FROM sessions))", Hash(token),
        account);
    Run("DELETE FROM sessions WHERE account = ?1 AND opened NOT IN "
        "(SELECT opened FROM sessions WHERE account = ?1 ORDER BY opened DESC LIMIT ?2)",
        account, SessionsPerAccount);
    change.Commit();
    return token;
}

std::optional<AccountId> AccountTable::FindSession(std::string_view token) const {
    const auto lock = Lock();
    const Rows row = Run("SELECT account FROM sessions WHERE token = ?", Hash(token));
    return row ? std::optional(row.Int(0)) : std::nullopt;
}

// --- The player ---

std::optional<Account> AccountTable::Find(AccountId account) const {
    const auto lock = Lock();
    const Rows row = Run("SELECT " ACCOUNT_COLUMNS " FROM accounts WHERE id = ?", account);
    return row ? std::optional(ReadAccount(row)) : std::nullopt;
}

std::vector<Account> AccountTable::Search(std::string_view text, AccountId without, int offset,
                                          int count) const {
    const std::string name = NameIn(text), key = Engine::ToLower(name);
    const AccountId id = Engine::TryParse<AccountId>(name).value_or(0);
    const auto lock = Lock();
    std::vector<Account> found;
    const auto add = [&](Rows row) {
        for (; row; row.Next()) found.push_back(ReadAccount(row));
    };
    // Exact matches come first: otherwise, others could bury a player under names that contain theirs.
    add(Run("SELECT " ACCOUNT_COLUMNS " FROM accounts WHERE id <> ?1 AND (id = ?2 OR name_key = ?3) "
            "ORDER BY id <> ?2",
            without, id, key));
    const int meant = int(found.size()), skipped = std::min(offset, meant);
    found.erase(found.begin(), found.begin() + skipped);
    found.resize(std::min(found.size(), size_t(count)));
    add(Run("SELECT " ACCOUNT_COLUMNS " FROM accounts WHERE id <> ?1 AND id <> ?2 AND name_key <> ?3 AND "
            "instr(name_key, ?3) ORDER BY name_key LIMIT ?4 OFFSET ?5",
            without, id, key, count - int(found.size()), offset - skipped));
    return found;
}

bool AccountTable::SetName(AccountId account, std::string_view text) {
    const std::string name = NameIn(text);
    if (!Engine::IsUtf8(text) || !IsAllowedName(name)) return false;
    const std::string key = Engine::ToLower(name);
    Transaction change(_store);
    const bool isTaken(Run("SELECT 1 FROM accounts WHERE name_key = ? AND id <> ?", key, account));
    if (!isTaken) {
        Run("UPDATE accounts SET name = ?, name_key = ? WHERE id = ?", name, key, account);
        RecordChange({Change::Kind::Name, account});
    }
    change.Commit();
    return !isTaken;
}

std::optional<std::string> AccountTable::SetAvatar(AccountId account, const Engine::Bytes& picture) {
    const bool isJpeg = picture.size() > 3 && picture[0] == 0xFF && picture[1] == 0xD8 && picture[2] == 0xFF;
    if (!isJpeg || picture.size() > LargestPicture) return std::nullopt;
    const std::string guid = Engine::Replace(Engine::NewGuid(), "-", "");
    const std::string id = "av" + guid.substr(guid.size() - 16);
    Transaction change(_store);
    // Nobody shows the old picture any more once they know about the new one.
    Run("DELETE FROM pictures WHERE id = (SELECT avatar FROM accounts WHERE id = ?)", account);
    Run("INSERT INTO pictures VALUES (?, ?)", id, picture);
    Run("UPDATE accounts SET avatar = ? WHERE id = ?", id, account);
    RecordChange({Change::Kind::Avatar, account});
    change.Commit();
    return id;
}

std::optional<Engine::Bytes> AccountTable::Picture(std::string_view id) const {
    const auto lock = Lock();
    const Rows row = Run("SELECT data FROM pictures WHERE id = ?", id);
    return row ? std::optional(row.Blob(0)) : std::nullopt;
}

// --- Progress and statistics ---

void AccountTable::AddExperience(AccountId account, int experience) {
    Transaction change(_store);
    Run("UPDATE accounts SET experience = min(experience + ?, 2000000000) WHERE id = ?", experience, account);
    RecordChange({Change::Kind::Experience, account});
    change.Commit();
}

void AccountTable::ResetExperience(AccountId account) {
    Transaction change(_store);
    Run("UPDATE accounts SET experience = 0 WHERE id = ?", account);
    RecordChange({Change::Kind::Experience, account});
    change.Commit();
}

void AccountTable::AddMatch(AccountId account, int seconds, int assists, int deaths,
                            const std::map<int, WeaponCounters>& weapons) {
    Transaction change(_store);
    Run("UPDATE accounts SET matches = matches + 1, play_time = play_time + ?, assists = assists + ?, "
        "deaths = deaths + ? WHERE id = ?",
        seconds, assists, deaths, account);
    for (const auto& [weapon, counters] : weapons) {
        Run("INSERT INTO weapons VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET "
            "shots = shots + excluded.shots, hits = hits + excluded.hits, "
            "kills = kills + excluded.kills, headshots = headshots + excluded.headshots",
            account, weapon, counters.shots, counters.hits, counters.kills, counters.headshots);
    }
    RecordChange({Change::Kind::Counters, account});
    change.Commit();
}

std::map<int, WeaponCounters> AccountTable::Weapons(AccountId account) const {
    const auto lock = Lock();
    std::map<int, WeaponCounters> weapons;
    for (Rows row =
             Run("SELECT weapon, shots, hits, kills, headshots FROM weapons WHERE account = ?", account);
         row; row.Next()) {
        weapons[int(row.Int(0))] = {int(row.Int(1)), int(row.Int(2)), int(row.Int(3)), int(row.Int(4))};
    }
    return weapons;
}

std::map<std::string, int> AccountTable::Stats(AccountId account) const {
    const auto lock = Lock();
    std::map<std::string, int> stats;
    for (Rows row = Run("SELECT name, value FROM stats WHERE account = ?", account); row; row.Next()) {
        stats[row.Text(0)] = int(row.Int(1));
    }
    return stats;
}

void AccountTable::SetStat(AccountId account, std::string_view name, int value) {
    Transaction change(_store);
    Run("INSERT OR REPLACE INTO stats VALUES (?, ?, ?)", account, name, value);
    change.Commit();
}

}  // namespace Servers
