// A player whose game has been changed, in the match of others:
//
//     changed-client ADDRESS MODE SECONDS [SEED [TRICK...]]
//
// He enters a match of that mode at the room service there, says what no game would say, and comes back when
// he has been thrown out. The others must not mind: at the end they hold the same of their match (see agree),
// and nobody has won by what he says of himself. Run it beside tests/play/simulate. With the names of tricks
// (see below) he tries only these: tests/play/liar is a match that must go as if he were not there.
// Only with `lead` he also spoils what he can as their master client, when those before him have gone. With
// `open` he makes the match himself and leads it as anybody would, until it has run for 10 s. Then he tries
// what else he is told to: `lead`, or one of
//
//     stall    holds up each round for as long as he can without counting as silent
//     cut      ends each round after a second
//     end      ends the match
//     raze     destroys what all share
//     flee     leaves now and then, and opens another match

#include <cstdio>
#include <deque>
#include <random>
#include <set>
#include <thread>

#include "engine/runtime/Guid.h"
#include "engine/runtime/Text.h"
#include "realtime/Client.h"
#include "realtime/LobbyFilter.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/NextLevelVoteProps.h"
#include "tarnwick/game/state/StateIds.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/weapons/drop/WeaponDropMessages.h"

namespace {

using namespace Engine;
using namespace Vornhelm::Tarnwick;
using Realtime::List;
using Realtime::Value;
using Realtime::View;
using Vornhelm::Tarnwick::Game::PlayerProps;
using Vornhelm::Tarnwick::Game::RoomProps;
using Vornhelm::Tarnwick::Game::State::StateIds;

class ChangedClient : Realtime::ObjectPool {
  public:
    ChangedClient(std::string address, std::string mode, unsigned seed, const std::set<std::string>& tricks)
        : _address(std::move(address)), _mode(std::move(mode)), _random(seed) {
        _client.SetObjectPool(this);
        _opens = tricks.contains("open");
        for (const auto& [name, trick] : allTricks) {
            if (tricks.empty() || tricks.contains(name)) _tricks.push_back(trick);
        }
        for (const auto& [name, trick] : masterTricks) {
            if (tricks.contains(name)) _tricks.push_back(trick);
        }
        if (_tricks.empty()) throw ArgumentError("there are no such tricks");
    }

    void Update() {
        _client.Update();
        if (_client.InRoom()) return Play();
        _tried = 0;
        _body = nullptr;
        if (_steps++ % 30 != 0) return;
        if (_client.IsConnected() && _opens) {
            OpenRoom();
        } else if (_client.IsConnected()) {
            const Realtime::LobbyFilter filter{.mode = _mode, .maxState = 199};
            _client.JoinRandomRoom(nullptr, 0, Realtime::MatchmakingMode::FillRoom, {TARNWICK_VERSION},
                                   filter.ToText());
        } else {
            _client.Connect(_address, Realtime::DefaultPort, "", TARNWICK_VERSION);
        }
    }

  private:
    struct Object : View {
        std::string name;
        ChangedClient* client = nullptr;
        bool IsBody() const { return name.starts_with("Ct_") || name.starts_with("Tr_"); }
        void OnReadStream(const List& values, const Realtime::MessageInfo&) override {
            if (IsBody()) client->_heard = values;
        }
        // He stands wherever somebody else does.
        void OnWriteStream(List& values, const Realtime::MessageInfo&) override { values = client->_heard; }
    };
    View* Instantiate(const std::string& name, const Vector3& position, const Quaternion&) override {
        _place = position;
        Object& object = _objects.emplace_back();
        object.name = name;
        object.client = this;
        return &object;
    }
    void Destroy(View& view) override {
        if (&view == _body) _body = nullptr;
    }

    int Below(int limit) { return int(_random() % unsigned(limit)); }
    bool Chance(int percent) { return Below(100) < percent; }
    /// One of the room's objects whose name begins so; none when there is none.
    Object* Find(const std::string& name) {
        std::vector<Object*> found;
        for (Object& object : _objects) {
            if (object.ViewId() != 0 && object.name.find(name) != std::string::npos) found.push_back(&object);
        }
        return found.empty() ? nullptr : found[size_t(Below(int(found.size())))];
    }
    void Call(const std::string& object, const char* method, const List& arguments) {
        if (const Object* const target = Find(object)) _client.Call(*target, method, arguments, Chance(80));
    }

    void Play() {
        if (_steps++ % 3 != 0) return;  // he would be thrown out for more
        if (_opens && _client.IsMaster() && !HasBegun()) return;
        (this->*_tricks[size_t(Below(int(_tricks.size())))])();
        // Until then nobody has held out against him.
        if (++_tried % 300 == 0) std::printf("He has tried %d times to spoil this match.\n", _tried);
        std::fflush(stdout);
    }

    // --- A match of his own ---

    void OpenRoom() {
        Realtime::RoomOptions options{.maxPlayers = 10, .playerTimeToLive = 25'000};
        options.properties =
            Realtime::MakeTable({{RoomProps::GameModeKey, _mode},
                                 {RoomProps::LevelKey, "Quarry"},
                                 {RoomProps::StateKey, StateIds::None},
                                 {RoomProps::SandboxKey, TriState::True},  // as simulated ones
                                 {RoomProps::RegionKey, "fra"}});
        options.lobbyKeys = {RoomProps::GameModeKey, RoomProps::LevelKey, RoomProps::StateKey,
                             RoomProps::SandboxKey};
        // Where those whose match he has ended will look for the next one.
        const std::string name = _nextRoom.empty() ? NewGuid() : std::exchange(_nextRoom, {});
        _client.CreateRoom(_mode + "-" + name, options, {TARNWICK_VERSION});
        _state = StateIds::None;
    }
    void MakeSharedObjects() {
        std::vector<std::string> names{"GameRpcHelper", "NextLevelVoteRpcHelper", "RadarManager",
                                       "ChatManager"};
        if (_mode == "ArmsRace") names.push_back("ArmsRaceRpcHelper");
        if (_mode == "Defuse") names.push_back("BombManager");
        for (const std::string& name : names) _client.InstantiateRoomObject(name, {}, {});
        if (_mode == "Defuse") {
            _client.InstantiateRoomObject("WeaponDropManager", {}, {}, 0,
                                          {uint8_t(Inventory::WeaponId::Bomb)});
        }
        _client.SetMessageQueueRunning(false);
        _client.SetMessageQueueRunning(true);  // he has loaded it
    }
    double Age() const { return _client.ServerTime() - _stateStart; }
    void Enter(uint8_t state, Realtime::Table changes = {}) {
        _state = state;
        _stateStart = _client.ServerTime();
        if (state == StateIds::RoundStarting) {
            changes.Set("round", ++_round);
            RoomProps::WriteRoundStartTime(changes, _stateStart);
        }
        if (state == StateIds::RoundEnding) {
            RoomProps::WriteWinTeam(changes, Game::WinTeam(Game::Team::Ct, nullptr, 0));
        }
        RoomProps::WriteStateStartTime(changes, _stateStart);
        RoomProps::WriteStateId(changes, state);
        _client.SetRoomProperties(changes);
        std::printf("He leads %d others into state %d.\n", int(_client.CurrentRoom()->players.size()) - 1,
                    state);
        std::fflush(stdout);
    }
    /// Until then he leads as anybody would.
    bool HasBegun() {
        const auto& players = _client.CurrentRoom()->players;
        const auto goOn = [this](double after, uint8_t state) {
            if (Age() >= after) Enter(state);
            _begunAt = _client.ServerTime();
        };
        switch (_state) {
            case StateIds::None:
                MakeSharedObjects();
                _round = 0;
                goOn(0, StateIds::WaitingForPlayers);
                return false;
            case StateIds::WaitingForPlayers:
                if (PlayerProps::CountCt(players) > 0 && PlayerProps::CountTr(players) > 0) {
                    goOn(0, StateIds::Warmup);
                }
                return false;
            case StateIds::Warmup:
                goOn(15, StateIds::Starting);
                return false;
            case StateIds::Starting:
                goOn(5, _mode == "Defuse" ? StateIds::RoundStarting : StateIds::Running);
                return false;
            default:
                return _client.ServerTime() - _begunAt > 10;
        }
    }

    /// Leads from round to round, each state so many seconds long.
    void LeadRounds(double starting, double running, double ending) {
        if (_state == StateIds::RoundStarting && Age() > starting) Enter(StateIds::RoundRunning);
        if (_state == StateIds::RoundRunning && Age() > running) Enter(StateIds::RoundEnding);
        if (_state == StateIds::RoundEnding && Age() > ending) Enter(StateIds::RoundStarting);
    }
    void Stall() { LeadRounds(8 + 19, 105 + 19, 5 + 19); }
    void Cut() { LeadRounds(1, 1, 1); }
    void End() {
        if (_state == StateIds::WaitForNextGame && Age() < 20) return;
        _nextRoom = NewGuid();
        Realtime::Table results;
        RoomProps::WriteFinalPlayers(results, _client.CurrentRoom()->players);
        RoomProps::WriteFinalWinTeam(results, Game::FinalWinTeam::Draw());
        RoomProps::WriteNextRoomName(results, _nextRoom);
        Game::State::NextLevelVoteProps::WriteChosenLevel(results, "Quarry");
        Enter(StateIds::WaitForNextGame, results);
    }
    void Raze() {
        for (Object& object : _objects) {
            const bool isShared = object.ViewId() > 0 && object.ViewId() < Realtime::MaxViewIds;
            if (isShared && Chance(1)) _client.Destroy(object);
        }
    }
    void Flee() {
        if (_client.IsMaster() && Below(500) == 0) _client.LeaveRoom();
    }

    // --- What he tries ---

    /// As the master client of a match that others have left to him.
    void Lead() {
        if (!_client.IsMaster() || !Chance(3)) return;  // every other second
        const uint8_t states[] = {StateIds::Running,     StateIds::RoundStarting,  StateIds::RoundRunning,
                                  StateIds::BombPlanted, StateIds::RoundEnding,    StateIds::RoundEnding,
                                  StateIds::Winners,     StateIds::WaitForNextGame};
        const double now = _client.ServerTime(), times[] = {now, now - 1000, now + 1000, std::nan("")};
        const auto time = [&] { return times[Below(4)]; };
        Realtime::Table changes{{"CtScore", Chance(50) ? 5 : std::numeric_limits<int32_t>::max()},
                                {"TrLosses", std::numeric_limits<int32_t>::min()},
                                {"round", 1},
                                {"bomberId", Below(10)}};
        RoomProps::WriteRoundStartTime(changes, time());
        RoomProps::WriteStateStartTime(changes, time());
        RoomProps::WriteWinTeam(changes, Game::WinTeam(Game::Team::Ct, nullptr, 0));
        RoomProps::WriteStateId(changes, states[Below(int(std::size(states)))]);
        _client.SetRoomProperties(changes);
    }

    /// Lives without deaths, with all the protection there is.
    void Live() {
        if (_body && Chance(70)) return;
        if (_body) _client.Destroy(*_body);  // he may have only so many
        const Object* const other = Find("_");
        if (!other || !other->IsBody()) return;
        _body = _client.Instantiate(other->name, _place, {});
        if (!_body) return;
        const Game::Team side = other->name.starts_with("Ct") ? Game::Team::Ct : Game::Team::Tr;
        if (Chance(50)) {
            _client.SetPlayerProperties(_client.LocalPlayer(), {{Game::PlayerProps::TeamKey, side}});
        }
        _client.Call(*_body, "InstantiateViaServer", {1'000'000, 1'000'000, true, true, 1e9f}, true);
        _body->SetStreaming(Chance(80));
    }
    void Die() {
        if (_body && Chance(20)) _client.Call(*_body, "DieViaServer", {}, Chance(50));
    }

    void Shoot() {
        Player::Hit::HitData hit;
        hit.WeaponId = Inventory::WeaponId::M4;
        hit.BoneHits.resize(1);
        hit.BoneHits[0].Damage = Chance(90) ? 15 : std::numeric_limits<int>::max();
        hit.BoneHits[0].ArmorPenetration = Chance(90) ? 50 : -1e30f;
        Call(Chance(50) ? "Ct_" : "Tr_", "HitViaServer", {WriteMessage(hit)});
    }

    void Drop() {
        Inventory::WeaponDropMessage message;
        message.WeaponId = Chance(80) ? Inventory::WeaponId::G22 : Inventory::WeaponId::Bomb;
        message.Position = _place;
        message.DropperViewId = OwnView();
        Call("WeaponDropManager", Chance(50) ? "DropViaServer" : "DropImmediatelyViaServer",
             {WriteMessage(message)});
    }
    void Carry() {
        Inventory::WeaponTakeMessage message;
        message.DropNumber = Below(30);
        message.TakerViewId = OwnView();
        Call("WeaponDropManager", "TakeViaServer", {WriteMessage(message)});
        const Vector3 place = _place + Vector3(float(Below(9) - 4), 0, float(Below(9) - 4));
        Call("BombManager", "SetInitBomberIsMeViaServer", {OwnView(), place, place});
        Call("BombManager", "PlantBombViaServer", {OwnView(), place, 0.0f});
        Call("BombManager", "StartDefuseViaServer", {OwnView(), -1, 6.0f});
        Call("BombManager", "DoneViaServer", {Chance(50), _client.LocalPlayer()->ActorNumber(), 1.0f});
    }

    /// He has won, and all love him.
    void Boast() {
        Call("ArmsRaceRpcHelper", Chance(50) ? "LevelUpViaServer" : "LevelDownViaServer", {Below(12)});
        Call("NextLevelVoteRpcHelper", "VoteNextLevelViaServer", {"Quarry"});
        const char* const counters[] = {"kills", "assists", "score", "roundKills", "deaths", "mvpCount"};
        _client.SetPlayerProperties(_client.LocalPlayer(),
                                    {{counters[size_t(Below(int(std::size(counters))))], 1'000'000}});
    }

    /// Hits that no weapon could make.
    void Overkill() {
        Player::Hit::HitData hit;
        hit.WeaponId = Chance(50) ? Inventory::WeaponId::AWM : Inventory::WeaponId::DefuseKit;
        hit.BoneHits.resize(1);
        hit.BoneHits[0].Damage = 1000;
        hit.BoneHits[0].ArmorPenetration = 100;
        Call(Chance(50) ? "Ct_" : "Tr_", "HitViaServer", {WriteMessage(hit)});
    }
    std::int32_t OwnView() const { return _body ? _body->ViewId() : 0; }

    using Trick = void (ChangedClient::*)();
    static constexpr std::pair<const char*, Trick> allTricks[] = {
        {"live", &ChangedClient::Live},   {"shoot", &ChangedClient::Shoot},
        {"shoot", &ChangedClient::Shoot}, {"shoot", &ChangedClient::Shoot},
        {"drop", &ChangedClient::Drop},   {"carry", &ChangedClient::Carry},
        {"carry", &ChangedClient::Carry}, {"boast", &ChangedClient::Boast},
        {"die", &ChangedClient::Die},     {"overkill", &ChangedClient::Overkill},
    };
    static constexpr std::pair<const char*, Trick> masterTricks[] = {
        {"lead", &ChangedClient::Lead}, {"stall", &ChangedClient::Stall}, {"cut", &ChangedClient::Cut},
        {"end", &ChangedClient::End},   {"raze", &ChangedClient::Raze},   {"flee", &ChangedClient::Flee},
    };
    std::vector<Trick> _tricks;
    const std::string _address, _mode;
    std::mt19937 _random;
    std::deque<Object> _objects;
    List _heard;  // what somebody has told of himself
    Vector3 _place;
    View* _body = nullptr;
    int _steps = 0, _tried = 0;
    // Of a match of his own.
    bool _opens = false;
    std::string _nextRoom;
    uint8_t _state = 0;
    double _stateStart = 0, _begunAt = 0;  // on the room's clock
    int32_t _round = 0;
    Realtime::Client _client;  // the first to go
};

}  // namespace

int main(int count, char** arguments) {
    using namespace std::chrono;
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (words.size() < 3) {
        std::fputs("changed-client ADDRESS MODE SECONDS [SEED [TRICK...]]\n", stderr);
        return 1;
    }
    ChangedClient client(words[0], words[1], words.size() > 3 ? unsigned(std::stoi(words[3])) : 1,
                         {words.begin() + std::min<std::ptrdiff_t>(4, std::ssize(words)), words.end()});
    const auto end = steady_clock::now() + seconds(std::stoi(words[2]));
    while (steady_clock::now() < end) {
        client.Update();
        std::this_thread::sleep_for(milliseconds(16));
    }
}
