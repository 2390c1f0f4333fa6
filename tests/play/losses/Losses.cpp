// Checks what happens when a player is cut off at any moment of a match:
//
//     tests/play/losses/run some [4]                  the part that CI tests: each moment and each loss once
//     tests/play/losses/run all [4]                   the whole table, four cells at a time
//     tests/play/losses/run vote [4]                  a row or a column of it
//     tests/play/losses/run vote "rooms 12 s"         a single cell
//
// Three players go through a short match into the next one. At the chosen moment, one of them, the lost
// player, is cut off: in some cells the master client, in others another one. In the end, all three must be
// in a match again, or the lost player must be in the menu and know why; see Judge. If something goes wrong,
// the story of each player is printed, with the folder that contains their files.

#include <cmath>
#include <csignal>
#include <iostream>
#include <map>
#include <set>

#include "Player.h"
#include "engine/runtime/Error.h"
#include "engine/runtime/Text.h"
#include "play/TcpRelay.h"
#include "realtime/LossyRelay.h"
#include "servers/LocalServices.h"
#include "servers/store/Database.h"
#include "tarnwick/game/state/StateIds.h"

namespace {

using namespace std::chrono_literals;
using PlayTests::Player;
using PlayTests::TcpRelay;
using State = Vornhelm::Tarnwick::Game::State::StateIds;
namespace fs = std::filesystem;

// --- The table ---

struct Loss {
    const char* name;
    bool rooms, backend, players;  // the services that are cut off
    int seconds;                   // 0: for good
};
constexpr int ForGood = 0;
constexpr char SignedInElsewhere[] = "signed in elsewhere";  // with the same account
constexpr char Asleep[] = "asleep 12 s";                     // the whole device
/// A loss of 3 s is a change of network, which closes TCP connections. One of 12 s is a tunnel: nothing
/// arrives until it is over.
constexpr Loss Losses[] = {
    {"rooms 3 s", true, false, false, 3},
    {"rooms 12 s", true, false, false, 12},
    {"rooms for good", true, false, false, ForGood},
    {"backend 3 s", false, true, false, 3},
    {"backend 12 s", false, true, false, 12},
    {"backend for good", false, true, false, ForGood},
    {"players 3 s", false, false, true, 3},
    {"players 12 s", false, false, true, 12},
    {"players for good", false, false, true, ForGood},
    {"all 3 s", true, true, true, 3},
    {"all 12 s", true, true, true, 12},
    {"all for good", true, true, true, ForGood},
    {SignedInElsewhere, false, false, false, ForGood},
    {Asleep, false, false, false, 12},
};

struct Moment {
    const char* name;
    /// The moment has come when the player to be lost sees this and the match is in this state; 0: any.
    const char* shown;
    int state;
    const char* usualLoss;  // the one that CI tests
};
constexpr char WayBack[] = "way back";
constexpr Moment Moments[] = {
    {"search", "SearchGameDialog", 0, "rooms 3 s"},
    {"loading", "LevelLoadingView", 0, "players 3 s"},
    {"sides", "TeamSelectView", 0, "all 12 s"},
    {"warm-up", "", State::Warmup, "players for good"},
    {"buying", "", State::RoundStarting, Asleep},
    {"round", "", State::RoundRunning, "rooms for good"},
    {"its end", "", State::RoundEnding, "all 3 s"},
    {"results", "", State::Statistics, "backend 3 s"},
    {"experience", "", State::LevelUp, "backend for good"},
    {"rewards", "", State::Reward, "players 12 s"},
    {"vote", "", State::NextLevelVoting, SignedInElsewhere},
    {"next match", "", State::WaitForNextGame, "backend 12 s"},
    {"next loading", "LevelLoadingView", State::WaitForNextGame, "rooms 12 s"},
    {WayBack, "Buttons: ", State::RoundRunning, "all for good"},
};

template <class T, size_t N>
const T& Find(const T (&table)[N], std::string_view name) {
    for (const T& row : table) {
        if (row.name == name) return row;
    }
    throw Engine::ArgumentError("the table has no \"" + std::string(name) + "\"");
}

// --- One cell ---

using Faults = std::vector<std::string>;
using Clock = std::chrono::steady_clock;

constexpr char IsLost[] = "- is lost";

bool IsForGood(const Loss& loss) {
    return loss.seconds == ForGood && loss.name != std::string_view(SignedInElsewhere);
}

/// Three players, their services, and the lost player's network.
class Cell {
  public:
    Cell(const std::string& program, const Moment& moment, const Loss& loss);

    /// Returns what went wrong, if anything. The first player in the match becomes its master client.
    Faults Play(bool isLostFirst);

  private:
    static constexpr int Rooms = 5055, Backend = 2222, Players = 2223;

    fs::path PrepareFolder() const;
    std::unique_ptr<Player> Enter(const char* name, const char* server, const char* team) const;

    void Watch(Player& player);
    void WatchLost(const Player::Sight& sight);
    void Cut(bool isCut);
    void LetOthersFollow(bool isLostFirst);
    bool IsOver();

    Faults Judge(bool isOver);
    std::vector<Player::Event> EventsSinceLoss() const;
    void JudgeWays(Faults& faults) const;
    void JudgeMatch(Faults& faults);

    const std::string _program;
    const Moment& _moment;
    const Loss& _loss;
    const fs::path _folder;
    /// Local addresses that no other test uses, as in tests/play/run. The lost player reaches the services
    /// through address 2, the others at address 1.
    const std::string _net = Engine::Format("127.{0}.{1}.", 100 + getpid() / 250 % 150, getpid() % 250 + 1);
    const fs::path _assets;
    Servers::LocalServices _services;
    Realtime::Testing::LossyRelay _rooms{1, {}, _net + "2", Rooms};
    TcpRelay _backend{_net + "2", _net + "1", Backend}, _players{_net + "2", _net + "1", Players};

    std::unique_ptr<Player> _lost, _mate, _rival;
    std::unique_ptr<Player> _elsewhere;  // the lost player's account on another device

    std::atomic<bool> _isLost = false;
    Clock::time_point _lossTime;
    std::mutex _mutex;
    std::set<std::string> _endedRooms;
    std::map<std::string, int> _firstStates;           // of the match, when each player joined it
    std::map<std::string, std::string> _firstRooms;    // that each player entered first
    std::map<std::string, std::string> _raidersMoney;  // of each raider, at the end of the match
};

Cell::Cell(const std::string& program, const Moment& moment, const Loss& loss)
    : _program(program),
      _moment(moment),
      _loss(loss),
      _folder(fs::temp_directory_path() / "tarnwick-losses" /
              Engine::Replace(Engine::Format("{0} {1} {2}", moment.name, loss.name, getpid()), " ", "-")),
      _assets(PrepareFolder()),
      _services({.address = _net + "1", .store = _folder / "store", .assets = _assets / "Services"}) {
    _rooms.Start(Rooms, _net + "1");
    _lost = Enter("lost", "2", "Raiders");
    _mate = Enter("mate", "1", "Raiders");
    _rival = Enter("rival", "1", "Guards");
}

fs::path Cell::PrepareFolder() const {
    const auto run = [](const std::string& command) {
        if (std::system(command.c_str()) != 0) throw Engine::InvalidOperationError(command);
    };
    fs::remove_all(_folder);
    fs::create_directories(_folder);
    const fs::path assets = _folder / "assets";
    run("cp -as \"$PWD/assets\" '" + assets.string() + "'");
    run("rm '" + assets.string() + "'/Levels/*.yaml");  // a search may choose any level that is there
    run("cp -rL --remove-destination tests/play/losses/assets/. '" + assets.string() + "'");
    return assets;
}

std::unique_ptr<Player> Cell::Enter(const char* name, const char* server, const char* team) const {
    return std::make_unique<Player>(_program, _assets, _folder / name, _net + server, team);
}

// --- The course of a cell ---

Faults Cell::Play(bool isLostFirst) {
    // Several times what a cell takes.
    constexpr auto timeout = 500s;
    constexpr size_t maxMatches = 3;
    const auto end = Clock::now() + timeout;
    const auto isHopeless = [&] {
        const std::lock_guard lock(_mutex);
        return Clock::now() > end || _endedRooms.size() >= maxMatches;
    };
    for (Player* const player : {_lost.get(), _mate.get(), _rival.get()}) Watch(*player);
    bool isCut = false;
    while (!IsOver() && !isHopeless()) {
        std::this_thread::sleep_for(20ms);
        LetOthersFollow(isLostFirst);
        if (!_isLost) continue;
        const bool isAway = _loss.seconds == ForGood || Clock::now() < _lossTime + _loss.seconds * 1s;
        if (std::exchange(isCut, isAway) && !isAway) {
            Cut(false);
            _lost->Note("- is connected again");
        }
    }
    return Judge(IsOver());
}

void Cell::Watch(Player& player) {
    player.Start([this, &player](const Player::Sight& sight) {
        if (&player == _lost.get()) WatchLost(sight);
        const std::lock_guard lock(_mutex);
        if (sight.isInMatch) {
            // At first, the player's own game has not recorded the state yet. The rival's game has, if the
            // rival joined earlier.
            _firstStates.try_emplace(player.Name(), std::max(sight.state, _rival->LastSight()->state));
            _firstRooms.try_emplace(player.Name(), sight.room);
        }
        if (sight.state == State::WaitForNextGame) _endedRooms.insert(sight.room);
        const bool isPaid = sight.state == State::Statistics && player.Team() == "Raiders";
        if (!isPaid || !_endedRooms.empty()) return;
        const size_t ownRow = sight.screen.find(" Own: Panel"), money = sight.screen.find("\"$ ", ownRow);
        if (money != std::string::npos) _raidersMoney[player.Name()] = sight.screen.substr(money, 8);
    });
}

void Cell::WatchLost(const Player::Sight& sight) {
    const bool isElsewhere = _loss.name == std::string_view(SignedInElsewhere);
    if (isElsewhere && !_elsewhere && sight.isInMenu && sight.Shows("PlayButton")) {
        fs::create_directories(_folder / "elsewhere");
        fs::copy(_folder / "lost" / "data", _folder / "elsewhere" / "data", fs::copy_options::recursive);
        _elsewhere = Enter("elsewhere", "1", "Raiders");
        _elsewhere->signsIn = false;
        _elsewhere->Start([](const Player::Sight&) {});
    }
    if (_isLost) return;
    const bool isInState = _moment.state == 0 || _moment.state == sight.state;
    _lost->leaves = isInState && _moment.name == std::string_view(WayBack);
    if (!isInState || !sight.Shows(_moment.shown)) return;
    _lost->leaves = false;
    _lost->Note(IsLost);
    if (isElsewhere) _elsewhere->signsIn = true;
    Cut(true);
    _lossTime = Clock::now();
    _isLost = true;
}

void Cell::Cut(bool isCut) {
    using enum TcpRelay::State;
    const auto state = !isCut ? Open : _loss.seconds == 3 ? Broken : Silent;
    if (_loss.rooms) _rooms.Unplug(0, isCut);
    if (_loss.backend) _backend.Set(state);
    if (_loss.players) _players.Set(state);
    if (_loss.name == std::string_view(Asleep)) _lost->SetAsleep(isCut);
}

/// Lets the players enter one after the other, so that they meet. The match begins when everybody who can be
/// there has arrived.
void Cell::LetOthersFollow(bool isLostFirst) {
    const auto isThere = [&](const std::unique_ptr<Player>& player) {
        return player->LastSight()->isInMatch || (player == _lost && _isLost);
    };
    const auto& first = isLostFirst ? _lost : _rival;
    const auto& second = isLostFirst ? _rival : _lost;
    const bool isGone = _isLost && IsForGood(_loss);  // such a player ends up in the menu
    first->searches = first != _lost || !isGone;
    if (isThere(first)) second->searches = second != _lost || !isGone;
    if (isThere(first) && isThere(second)) _mate->searches = true;
    _lost->choosesTeam = _mate->choosesTeam = true;
    if (isThere(_lost) && isThere(_mate)) _rival->choosesTeam = true;
    // The other device signs in only once. Then the lost player can use the account again.
    if (_elsewhere && _elsewhere->LastSight()->Shows("MainController")) _elsewhere->signsIn = false;
}

bool Cell::IsOver() {
    // Within this time, the game notices any loss.
    constexpr auto noticeTime = 25s;
    if (!_isLost || Clock::now() < _lossTime + noticeTime) return false;
    const auto playsNextMatch = [this](const Player::Sight& sight) {
        return sight.isInMatch && sight.state >= State::Warmup && !_endedRooms.empty() &&
               !_endedRooms.contains(sight.room);
    };
    const auto lost = _lost->LastSight(), mate = _mate->LastSight(), rival = _rival->LastSight();
    // A player who is lost for good tries again and again, and only sees the dialog briefly between two
    // attempts.
    const auto events = EventsSinceLoss();
    const bool isOutside =
        lost->isOutside || (!lost->Shows("GameManager") && std::ranges::any_of(events, [](const auto& event) {
            return event.what.starts_with(Player::IsTold);
        }));
    const std::lock_guard lock(_mutex);
    return playsNextMatch(*mate) && playsNextMatch(*rival) &&
           ((playsNextMatch(*lost) && lost->room == rival->room) || (IsForGood(_loss) && isOutside));
}

// --- Allowed outcomes ---

bool IsMenu(const std::string& what) {
    return what == Player::InMenu;
}
bool IsTold(const std::string& what) {
    return what.starts_with(Player::IsTold);
}
std::vector<Player::Event> Since(std::vector<Player::Event> events, std::string_view what) {
    return {std::ranges::find(events, what, &Player::Event::what), events.end()};
}

Faults Cell::Judge(bool isOver) {
    Faults faults;
    if (!isOver) faults.push_back("not all players ended up in the right place");
    JudgeWays(faults);
    for (const auto* const player : {&_lost, &_mate, &_rival, &_elsewhere}) {
        if (!*player) continue;
        if (!isOver) (*player)->TakePicture();
        const std::string errors = (*player)->End();
        if (!errors.empty()) faults.push_back((*player)->Name() + " has recorded: " + errors);
    }
    JudgeMatch(faults);
    if (faults.empty()) {
        fs::remove_all(_folder);
        return faults;
    }
    for (const auto* const player : {&_lost, &_mate, &_rival}) {
        std::string story = (*player)->Name() + ":";  // what happened to the player
        for (const auto& [time, what] : (*player)->Events()) {
            story += Engine::Format("\n    {0} {1}", std::round(time * 10) / 10, what);
        }
        faults.push_back(story);
    }
    faults.push_back("see " + _folder.string());
    return faults;
}

std::vector<Player::Event> Cell::EventsSinceLoss() const {
    return Since(_lost->Events(), IsLost);
}

/// The lost player may have been in the menu if the game said why, but not after a loss of only 3 s. The
/// other two must not notice anything.
void Cell::JudgeWays(Faults& faults) const {
    const auto events = EventsSinceLoss();
    const bool wasInMenu = std::ranges::any_of(events, IsMenu, &Player::Event::what);
    const bool wasTold = std::ranges::any_of(events, IsTold, &Player::Event::what);
    const bool hasToKnow = wasInMenu || _loss.name == std::string_view(SignedInElsewhere);
    if (_moment.name != std::string_view(WayBack)) {
        if (hasToKnow && !wasTold) faults.push_back("the lost player was told nothing");
        if (wasInMenu && _loss.seconds == 3) faults.push_back("a loss of 3 s ended the match or the search");
    }
    for (const auto* const other : {&_mate, &_rival}) {
        for (const auto& [time, what] : Since((*other)->Events(), Player::Loading)) {
            const bool isDisturbed = IsMenu(what) || IsTold(what) || what == Player::Returning;
            if (isDisturbed) faults.push_back((*other)->Name() + " was disturbed: " + what);
        }
    }
}

/// Checks that the match never stood still, that all players saw the same, and that it did not count twice
/// for anybody.
void Cell::JudgeMatch(Faults& faults) {
    // The duration of a state, the silence after which a lost master client is replaced, and 4 s to spare.
    constexpr double longestState = 4 + 8 + 4;
    double began = 0;
    std::string room, line;
    for (std::ifstream record(_rival->Folder() / "record"); std::getline(record, line);) {
        const auto words = Engine::Split(line, " ");  // ROOM round 1 state 30 since 12.3 | ...
        if (words.size() < 7 || words[3] != "state") continue;
        const int state = std::stoi(words[4]);
        const double since = std::stod(words[6]);
        if (state > State::Warmup && words[0] == room && since - began > longestState) {
            faults.push_back(Engine::Format("the match stood still for {0} s before state {1}",
                                            std::round(since - began), state));
        }
        room = words[0];
        began = since;
        if (line.find(" results | ") != std::string::npos &&
            line.find("guards 2, raiders 0;") == std::string::npos) {
            faults.push_back("the rounds were counted wrongly: " + line);
        }
    }
    // Players who left the match, or joined it while it was running, start from scratch. Players who were
    // only away have missed nothing.
    const bool wasOut = std::ranges::any_of(EventsSinceLoss(), IsMenu, &Player::Event::what);
    const auto first = _firstStates.find("lost");
    const bool wasLate = first != _firstStates.end() && first->second > State::RoundStarting;
    const auto money = _raidersMoney.find("lost");
    // While the rival waited in another room, one of the two raiders changed to the other team.
    const bool wereDivided = _firstRooms["rival"] != _firstRooms["mate"];
    if (!wasOut && !wasLate && !wereDivided && money != _raidersMoney.end() &&
        money->second != _raidersMoney.at("mate")) {
        faults.push_back(Engine::Format("the lost player has {0}, the other raider has {1}", money->second,
                                        _raidersMoney.at("mate")));
    }
    const std::string records = "'" + _folder.string() + "'/record";
    if (std::system(("cat " + Engine::Replace(records, "/record", "/*/record") + " > " + records +
                     "; tests/play/agree " + records)
                        .c_str()) != 0) {
        faults.push_back("the players had different views of the match");
    }
    Servers::Database store(_folder / "store");
    for (auto row = store.Run("SELECT name, matches FROM accounts WHERE matches > 1"); row; row.Next()) {
        faults.push_back(Engine::Format("one match counts as {1} for {0}", row.Text(0), row.Int(1)));
    }
    // The match counts even if the service was away at that moment.
    const bool hasPlayedOn = !wasOut && !IsForGood(_loss) && money != _raidersMoney.end();
    auto counted = store.Run("SELECT count(*) FROM accounts WHERE matches = 1");
    if (counted.Int(0) < 2 + int(hasPlayedOn)) {
        faults.push_back(Engine::Format("the match was only counted for {0} players", counted.Int(0)));
    }
    // A match gives at most two rewards, each of them an item or some coins. A separate store shows what
    // players start with.
    constexpr int maxThings = 2, maxCoins = 60;
    Servers::Store newcomers(_folder / "newcomers");
    const Servers::AccountId newcomer = *newcomers.Accounts().SignIn("newcomer\npassword");
    int rewarded = 0;
    for (auto row = store.Run("SELECT name, (SELECT count(*) FROM items WHERE account = accounts.id) - ?, "
                              "coins - ? FROM accounts",
                              newcomers.Items().Count(newcomer),
                              newcomers.Items().Balance(newcomer, Servers::Currency::Coins));
         row; row.Next()) {
        const auto items = row.Int(1), coins = row.Int(2);
        rewarded += int(items > 0 || coins > 0);
        if (items + (coins + maxCoins - 1) / maxCoins > maxThings) {
            faults.push_back(Engine::Format("{0} was rewarded more than once: {1} items, {2} coins",
                                            row.Text(0), items, coins));
        }
    }
    if (rewarded < 2 + int(hasPlayedOn && !wasLate)) {
        faults.push_back(Engine::Format("only {0} players were rewarded", rewarded));
    }
}

// --- Many cells ---

bool RunCell(const std::string& program, const Moment& moment, const Loss& loss) {
    const bool isLostFirst = (&moment - Moments + (&loss - Losses)) % 2 == 0;
    // Never deleted, because its threads need it until the end.
    const Faults faults = (new Cell(program, moment, loss))->Play(isLostFirst);
    for (const std::string& fault : faults) std::cout << fault << "\n";
    return faults.empty();
}

using Pairs = std::vector<std::pair<const Moment*, const Loss*>>;

/// Runs each cell in a process of its own.
bool RunCells(const std::string& self, const std::string& program, const Pairs& pairs, int sideBySide) {
    std::mutex mutex;
    size_t next = 0;
    int failed = 0;
    const auto work = [&] {
        for (std::unique_lock lock(mutex); next < pairs.size();) {
            const auto [moment, loss] = pairs[next++];
            lock.unlock();
            std::FILE* const cell = popen(
                Engine::Format("exec '{0}' '{1}' '{2}' '{3}' 2>&1", self, program, moment->name, loss->name)
                    .c_str(),
                "r");
            std::string output;
            for (char text[4096]; std::fgets(text, sizeof(text), cell);) output += text;
            const bool isWell = pclose(cell) == 0;
            lock.lock();
            failed += !isWell;
            std::cout << moment->name << ", " << loss->name << ": " << (isWell ? "passed" : "FAILED") << "\n"
                      << output << std::flush;
        }
    };
    std::vector<std::jthread> workers;
    for (int i = 0; i < sideBySide; i++) workers.emplace_back(work);
    workers.clear();
    std::cout << pairs.size() - size_t(failed) << " of " << pairs.size() << " passed\n";
    return failed == 0;
}

bool Run(const std::vector<std::string>& words) {
    const auto isLoss = [](const std::string& word) {
        return std::ranges::any_of(Losses, [&](const Loss& loss) { return loss.name == word; });
    };
    if (words.size() < 3) throw Engine::ArgumentError("usage: losses PROGRAM PART; see Losses.cpp");
    if (words.size() == 4 && isLoss(words[3])) {
        return RunCell(words[1], Find(Moments, words[2]), Find(Losses, words[3]));
    }
    const std::string& part = words[2];
    Pairs pairs;
    for (const Moment& moment : Moments) {
        for (const Loss& loss : Losses) {
            const bool isUsual = moment.usualLoss == std::string_view(loss.name);
            const bool isIn = part == "all" || part == moment.name || part == loss.name;
            if (part == "some" ? isUsual : isIn) pairs.emplace_back(&moment, &loss);
        }
    }
    if (pairs.empty()) throw Engine::ArgumentError("the table has no \"" + part + "\"");
    return RunCells(words[0], words[1], pairs, words.size() > 3 ? std::stoi(words[3]) : 4);
}

}  // namespace

int main(int count, char** words) {
    std::signal(SIGPIPE, SIG_IGN);
    bool isWell = false;
    try {
        isWell = Run({words, words + count});
    } catch (const std::exception& error) {
        std::cout << error.what() << "\n";
    }
    std::cout << std::flush;
    std::_Exit(isWell ? 0 : 1);
}
