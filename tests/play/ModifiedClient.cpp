// A modified client in other players' matches:
//
//     modified-client ADDRESS MODE SECONDS [SEED [TRICK...]]
//
// It enters a match of that mode on the room service at ADDRESS, sends what no real game would send, and
// comes back after it has been kicked. The other players must not be affected: at the end, their views of the
// match agree (see tests/play/agree), and nobody has won through this client's claims. Run it beside
// tests/play/simulate. If tricks are named (see below), it tries only those, as in tests/play/liar, where
// the match must go as if this client were not there.

#include <cstdio>
#include <deque>
#include <limits>
#include <random>
#include <set>
#include <thread>

#include "realtime/Client.h"
#include "realtime/LobbyFilter.h"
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

class ModifiedClient : Realtime::ObjectPool {
  public:
    ModifiedClient(std::string address, std::string mode, unsigned seed, const std::set<std::string>& tricks)
        : _address(std::move(address)), _mode(std::move(mode)), _random(seed) {
        _client.SetObjectPool(this);
        for (const auto& [name, trick] : allTricks) {
            if (tricks.empty() || tricks.contains(name)) _tricks.push_back(trick);
        }
        if (_tricks.empty()) throw ArgumentError("no such tricks");
    }

    void Update() {
        _client.Update();
        if (_client.InRoom()) return Play();
        _tried = 0;
        _body = nullptr;
        if (_steps++ % 30 != 0) return;
        if (_client.IsConnected()) {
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
        ModifiedClient* client = nullptr;
        bool IsBody() const { return name.starts_with("Ct_") || name.starts_with("Tr_"); }
        void OnReadStream(const List& values, const Realtime::MessageInfo&) override {
            if (IsBody()) client->_heard = values;
        }
        // The character stands wherever another player does.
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

    int RandomBelow(int limit) { return int(_random() % unsigned(limit)); }
    bool Chance(int percent) { return RandomBelow(100) < percent; }
    /// Returns a random object of the room whose name contains this text, or null.
    Object* Find(const std::string& name) {
        std::vector<Object*> found;
        for (Object& object : _objects) {
            if (object.ViewId() != 0 && object.name.find(name) != std::string::npos) found.push_back(&object);
        }
        return found.empty() ? nullptr : found[size_t(RandomBelow(int(found.size())))];
    }
    void Call(const std::string& object, const char* method, const List& arguments) {
        if (const Object* const target = Find(object)) _client.Call(*target, method, arguments, Chance(80));
    }

    void Play() {
        if (_steps++ % 3 != 0) return;  // more would get it kicked
        (this->*_tricks[size_t(RandomBelow(int(_tricks.size())))])();
        // Scripts wait for these lines, which show that the match has been attacked.
        if (++_tried % 300 == 0) std::printf("%d attempts to spoil this match.\n", _tried);
        std::fflush(stdout);
    }

    // --- Tricks ---

    /// Spawns without having died, with endless health, armour and protection.
    void Live() {
        if (_body && Chance(70)) return;
        if (_body) _client.Destroy(*_body);  // only a limited number is allowed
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
        message.DropNumber = RandomBelow(30);
        message.TakerViewId = OwnView();
        Call("WeaponDropManager", "TakeViaServer", {WriteMessage(message)});
        const Vector3 place = _place + Vector3(float(RandomBelow(9) - 4), 0, float(RandomBelow(9) - 4));
        Call("BombManager", "SetInitBomberIsMeViaServer", {OwnView(), place, place});
        Call("BombManager", "PlantBombViaServer", {OwnView(), place, 0.0f});
        Call("BombManager", "StartDefuseViaServer", {OwnView(), -1, 6.0f});
        Call("BombManager", "DoneViaServer", {Chance(50), _client.LocalPlayer()->ActorNumber(), 1.0f});
    }

    /// Claims levels and statistics that it has not earned, and votes at any time.
    void Boast() {
        Call("ArmsRaceRpcHelper", Chance(50) ? "LevelUpViaServer" : "LevelDownViaServer", {RandomBelow(12)});
        Call("NextLevelVoteRpcHelper", "VoteNextLevelViaServer", {"Quarry"});
        const char* const counters[] = {"kills", "assists", "score", "roundKills", "deaths", "mvpCount"};
        _client.SetPlayerProperties(_client.LocalPlayer(),
                                    {{counters[size_t(RandomBelow(int(std::size(counters))))], 1'000'000}});
    }

    /// Reports hits that no weapon could make.
    void Overkill() {
        Player::Hit::HitData hit;
        hit.WeaponId = Chance(50) ? Inventory::WeaponId::AWM : Inventory::WeaponId::DefuseKit;
        hit.BoneHits.resize(1);
        hit.BoneHits[0].Damage = 1000;
        hit.BoneHits[0].ArmorPenetration = 100;
        Call(Chance(50) ? "Ct_" : "Tr_", "HitViaServer", {WriteMessage(hit)});
    }
    std::int32_t OwnView() const { return _body ? _body->ViewId() : 0; }

    using Trick = void (ModifiedClient::*)();
    static constexpr std::pair<const char*, Trick> allTricks[] = {
        {"live", &ModifiedClient::Live},   {"shoot", &ModifiedClient::Shoot},
        {"shoot", &ModifiedClient::Shoot}, {"shoot", &ModifiedClient::Shoot},
        {"drop", &ModifiedClient::Drop},   {"carry", &ModifiedClient::Carry},
        {"carry", &ModifiedClient::Carry}, {"boast", &ModifiedClient::Boast},
        {"die", &ModifiedClient::Die},     {"overkill", &ModifiedClient::Overkill},
    };
    std::vector<Trick> _tricks;
    const std::string _address, _mode;
    std::mt19937 _random;
    std::deque<Object> _objects;
    List _heard;  // what another player has last sent
    Vector3 _place;
    View* _body = nullptr;
    int _steps = 0, _tried = 0;
    Realtime::Client _client;  // destroyed first
};

}  // namespace

int main(int count, char** arguments) {
    using namespace std::chrono;
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (words.size() < 3) {
        std::fputs("modified-client ADDRESS MODE SECONDS [SEED [TRICK...]]\n", stderr);
        return 1;
    }
    ModifiedClient client(words[0], words[1], words.size() > 3 ? unsigned(std::stoi(words[3])) : 1,
                          {words.begin() + std::min<std::ptrdiff_t>(4, std::ssize(words)), words.end()});
    const auto end = steady_clock::now() + seconds(std::stoi(words[2]));
    while (steady_clock::now() < end) {
        client.Update();
        std::this_thread::sleep_for(milliseconds(16));
    }
}
