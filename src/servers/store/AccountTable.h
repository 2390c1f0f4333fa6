#pragma once

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "realtime/sharing/Networks.h"
#include "servers/store/StoreTable.h"

namespace Servers {

struct Account {
    AccountId id = 0;
    std::string name;
    std::string avatar;  // id of the picture; empty when there is none
    int experience = 0;
    int assists = 0;
    int deaths = 0;
    int matches = 0;
    int playTime = 0;  // in them, in seconds
};

/// What a player has done with one weapon.
struct WeaponCounters {
    int shots = 0;
    int hits = 0;
    int kills = 0;
    int headshots = 0;
};

/// A new account was refused, because too many have been made from the same place.
class TooManyAccountsError : public Engine::ErrorKind<TooManyAccountsError> {
    using ErrorKind::ErrorKind;
};

/// A password was not even looked at, because too many wrong ones have come from the same place.
class TooManyPasswordsError : public Engine::ErrorKind<TooManyPasswordsError> {
    using ErrorKind::ErrorKind;
};

class AccountTable : public StoreTable {
  public:
    explicit AccountTable(Store& store) : StoreTable(store) {}

    // Signing in.

    /// So late the services answer a refused one, and after so many they close the connection: nobody tries
    /// many passwords.
    static constexpr std::chrono::milliseconds PauseAfterRefusal{1000};
    static constexpr int MostRefusals = 5;

    /// Takes the login text: token, line feed, password. An unknown token makes an account; a known one needs
    /// its password. None when it is refused. May take long, as passwords are slow to check on purpose.
    ///
    /// `network` is where the player comes from: see NetworkOf. It has a limit for new accounts, above which
    /// TooManyAccountsError is raised, and one for the passwords that it tries with an account, above which
    /// it is TooManyPasswordsError; without a network there is none.
    std::optional<AccountId> SignIn(std::string_view login, const std::string& network = {});
    /// The same for whom needs no slow check: who has signed in since the start, and whose password is one
    /// that the game has made. None when SignIn has to find out.
    std::optional<AccountId> Recognise(std::string_view login) const;
    /// Whether SignIn would make an account.
    bool IsNew(std::string_view login) const;
    /// A new token by which the account can come back; it holds over restarts.
    std::string OpenSession(AccountId account);
    std::optional<AccountId> FindSession(std::string_view token) const;

    // The player.

    std::optional<Account> Find(AccountId account) const;
    /// Whose id or name the text is, then those whose name contains it, by name.
    std::vector<Account> Search(std::string_view text, AccountId without, int offset, int count) const;
    /// False when the name is not allowed or belongs to somebody else.
    bool SetName(AccountId account, std::string_view name);
    /// Takes a JPEG of up to 64 KB and gives it a new id; none when it is something else.
    std::optional<std::string> SetAvatar(AccountId account, const Engine::Bytes& picture);
    std::optional<Engine::Bytes> Picture(std::string_view id) const;

    // What he has achieved.

    void AddExperience(AccountId account, int experience);
    void ResetExperience(AccountId account);
    /// Adds one match, with the seconds that he has played.
    void AddMatch(AccountId account, int seconds, int assists, int deaths,
                  const std::map<int, WeaponCounters>& weapons);
    std::map<int, WeaponCounters> Weapons(AccountId account) const;
    /// Statistics that the game names itself; those that it has not written yet are 0.
    std::map<std::string, int> Stats(AccountId account) const;
    void SetStat(AccountId account, std::string_view name, int value);

  private:
    friend void AddBuiltInPlayers(Store& store, const std::filesystem::path& pictures);

    Engine::Bytes Hash(std::string_view secret) const;
    void CheckPace(const std::string& network);
    bool MayTryPassword(AccountId account, const std::string& network);
    /// What is stored to know a password again.
    std::string ProofOf(std::string_view login) const;
    AccountId Create(std::string_view login, const std::string& proof);

    /// Those who have signed in before, by a hash of their login text.
    std::map<Engine::Bytes, AccountId> _signedIn;
    /// 60 an hour. A whole provider may stand behind one network, and all its players may come on the same
    /// day.
    Realtime::Paces _newAccounts{60.0 / 3600, 500};
    /// By account and network, one a minute: a machine with hundreds of connections would find every short
    /// password in minutes. Other networks are not touched, so nobody keeps the owner out, and neither is who
    /// has signed in before.
    Realtime::Paces _passwordTries{1.0 / 60, 20};
};

}  // namespace Servers
