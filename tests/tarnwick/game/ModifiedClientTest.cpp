#include <ctime>
#include <limits>
#include <random>

#include "engine/canvas/CanvasSystem.h"
#include "engine/scene/Templates.h"
#include "engine/system/Device.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/RewardMessage.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/weapons/drop/WeaponDropMessages.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

using Realtime::List;
using Realtime::Value;

// Gives the test access to the private tables of remote calls, so that it covers new calls automatically.
using Methods = OrderedMap<std::string, RemoteCalls::Method>;
const Methods& MethodsOf(const RemoteCalls& calls);
template <Methods RemoteCalls::*methods>
struct Opened {
    friend const Methods& MethodsOf(const RemoteCalls& calls) { return calls.*methods; }
};
template struct Opened<&RemoteCalls::_methods>;

/// Random values that games do not expect.
class Nonsense {
  public:
    int RandomBelow(int limit) { return int(_random() % unsigned(limit)); }
    bool Chance(double part) { return std::uniform_real_distribution()(_random) < part; }
    template <class T>
    const T& Of(const std::vector<T>& list) {
        return list[size_t(RandomBelow(int(list.size())))];
    }

    float Number() {
        using Limits = std::numeric_limits<float>;
        return Of<float>({0, -1, 0.5f, 255, 1e4f, -1e10f, 1e30f, Limits::max(), Limits::lowest(),
                          Limits::infinity(), Limits::quiet_NaN()});
    }
    int32_t Whole() {
        using Limits = std::numeric_limits<int32_t>;
        return Of(std::vector{0, 1, -1, 2, 3, 255, 1001, 2001, 100'000, Limits::max(), Limits::min()});
    }
    std::string Text() {
        return Of<std::string>({"", "Quarry", "../../x", "{0}%s%n", "<color=#f00>x", "\n\x01", "\xff\xc0",
                                std::string(3000, 'x')});
    }
    Vector3 Place() { return {Number(), Number(), Number()}; }

    /// Returns the bytes cut short, or with some of them changed.
    Bytes Damaged(Bytes bytes) {
        for (int i = RandomBelow(3); i >= 0 && !bytes.empty(); i--) {
            const size_t place = size_t(RandomBelow(int(bytes.size())));
            const float number = Number();
            if (Chance(0.1)) {
                bytes.resize(place);
            } else if (Chance(0.5) && place + sizeof(number) <= bytes.size()) {
                std::memcpy(&bytes[place], &number, sizeof(number));
            } else {
                bytes[place] = uint8_t(RandomBelow(256));
            }
        }
        return bytes;
    }

    Value Anything() {
        const Value values[] = {Value(),  Chance(0.5), uint8_t(RandomBelow(256)),      Whole(),
                                Number(), Text(),      Damaged(Of(messages)),          double(Number()),
                                Place(),  List{1},     Realtime::MakeTable({{"x", 1}})};
        return values[RandomBelow(std::size(values))];
    }
    /// Returns a value, mostly of the parameter type that `type` names.
    Value Argument(std::string_view type) {
        if (Chance(0.1)) return Anything();
        const std::pair<std::string_view, Value> values[] = {{"string", Text()},
                                                             {"vector", Damaged(Of(messages))},
                                                             {"Vector3", Place()},
                                                             {"bool", Chance(0.5)},
                                                             {"unsigned char", uint8_t(RandomBelow(256))},
                                                             {"float", Number()},
                                                             {"double", double(Number())},
                                                             {"int", Whole()}};
        for (const auto& [name, value] : values) {
            if (type.find(name) != std::string_view::npos) return value;
        }
        return Anything();
    }

    /// Messages to send in damaged form.
    std::vector<Bytes> messages;

  private:
    std::mt19937 _random{1};
};

/// A client that speaks the protocol, but sends whatever it likes.
struct Cheat : Realtime::ObjectPool {
    struct Object : Realtime::View {
        Cheat* cheat = nullptr;
        void OnReadStream(const List& values, const Realtime::MessageInfo&) override {
            if (values.at(0).Is<Bytes>()) cheat->heard = values[0].As<Bytes>();
        }
        void OnWriteStream(List& values, const Realtime::MessageInfo&) override {
            values = {cheat->nonsense.Chance(0.2) ? cheat->nonsense.Anything()
                                                  : cheat->nonsense.Damaged(cheat->heard)};
        }
    };

    Cheat() { client.SetObjectPool(this); }
    Realtime::View* Instantiate(const std::string&, const Vector3&, const Quaternion&) override {
        objects.emplace_back().cheat = this;
        return &objects.back();
    }
    void Destroy(Realtime::View&) override {}

    Nonsense nonsense;
    std::deque<Object> objects;
    Bytes heard;  // the last bytes received in a stream
    Realtime::Client client;
};

/// A whole match with a simulated player, an idle opponent, and a modified client.
class ModifiedClient : public RoomTest, public testing::WithParamInterface<const char*> {
  protected:
    void SetUp() override {
        Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
        Finish(RoomOperations::CreateRoom("match", Options(), {}, {}));
        EnterMatch();
    }

    Realtime::RoomOptions Options() const {
        Realtime::RoomOptions options;
        options.maxPlayers = 10;
        options.properties = Realtime::MakeTable({{RoomProps::GameModeKey, std::string(GetParam())},
                                                  {RoomProps::LevelKey, std::string("Quarry")},
                                                  {RoomProps::StateKey, uint8_t(0)},
                                                  {RoomProps::RegionKey, std::string("local")}});
        return options;
    }
    void EnterMatch() {
        Device::Current().screen.SetResolution(1280, 720);
        world.System<CanvasSystem>();
        world.SetSceneReader(ReadSceneFile);
        GameManager::StartGame({"1", "Anna", {}, PlayerAttributes::InventoryItemId::None, true},
                               [this](bool, const std::optional<std::string>&) { hasEnded = true; });
        const auto isPlaying = [&] {
            KeepTalking(cheat.client);
            cheat.client.Update();
            return GameController::Instance() && GameController::Instance()->LocalPlayer();
        };
        ASSERT_TRUE(RunUntil(isPlaying) || RunUntil(isPlaying)) << "the player has not entered the match";
    }

    void LetIn(Realtime::Client& client, Team team) {
        const auto wait = [&](auto condition) {
            return RunUntil([&] { return client.Update(), condition(); });
        };
        client.Connect("127.0.0.1", server.Port(), "", Version);
        ASSERT_TRUE(wait([&] { return client.IsConnected(); }));
        client.JoinRoom("match");
        ASSERT_TRUE(wait([&] { return client.InRoom(); }));
        client.SetPlayerProperties(client.LocalPlayer(), {{PlayerProps::TeamKey, team}});
    }

    /// Spawns a character for the modified client, as any game does.
    void Spawn(Team team) {
        const std::string prefix = EnumName(team) + "_";
        const std::vector<std::string> models = Player::PlayerManager::Instance()->GetModelIds();
        const auto model =
            std::ranges::find_if(models, [&](const std::string& id) { return id.starts_with(prefix); });
        Realtime::View* const body = cheat.client.Instantiate(*model, {0, 1, 0}, {});
        cheat.client.Call(*body, "InstantiateViaServer", {100, 100, true, false, 0.0f}, true);
        body->SetStreaming(true);
    }

    /// Calls each remote operation of each object in the match once.
    void CallAll() {
        Nonsense& nonsense = cheat.nonsense;
        for (const auto& object : SceneObject::FindAllAnywhere<NetworkView>()) {
            const Realtime::View* const view = cheat.client.FindView(object->ViewId());
            if (!view) continue;
            for (const auto& receiver : object->GetComponents<RemoteCallReceiver>()) {
                for (const auto& [name, method] : MethodsOf(receiver->GetRemoteCalls())) {
                    // "void (Door::*)(float, MessageInfo const&)"
                    const std::string type = NameOf(method.operation.type());
                    List arguments;
                    for (const std::string& parameter : Split(type.substr(type.rfind('(') + 1), ", ")) {
                        if (parameter.find("MessageInfo") == std::string::npos && parameter != ")" &&
                            !parameter.starts_with("allocator")) {
                            arguments.push_back(nonsense.Argument(parameter));
                        }
                    }
                    if (nonsense.Chance(0.05)) arguments.push_back(1);
                    cheat.client.Call(*view, name, arguments, nonsense.Chance(0.1));
                    calls++;
                }
            }
        }
    }

    /// Creates an object from a random prefab, and destroys the oldest one when there are too many.
    void MakeObjects() {
        Nonsense& nonsense = cheat.nonsense;
        const Vector3 place = nonsense.Place();
        if (!std::isfinite(place.x) || !std::isfinite(place.y) || !std::isfinite(place.z)) return;
        if (made.size() > 20) {
            cheat.client.Destroy(*made.front());
            made.pop_front();
        }
        made.push_back(cheat.client.Instantiate(nonsense.Of(RoomService::PrefabCache().Keys()), place, {}, 0,
                                                {nonsense.Anything()}));
        made.back()->SetStreaming(true);
    }

    /// Gives a random value to one of the player properties that games use.
    void ChangeProperties() {
        Nonsense& nonsense = cheat.nonsense;
        const auto table = RoomService::Client().LocalPlayer()->Properties();
        std::vector<Realtime::Key> keys;
        for (const auto& [key, value] : *table) keys.push_back(key);
        cheat.client.SetPlayerProperties(cheat.client.LocalPlayer(),
                                         {{nonsense.Of(keys), nonsense.Anything()}});
        if (nonsense.Chance(0.1)) cheat.client.SetNickName(nonsense.Text());
    }

    void Play(float seconds, const std::function<void()>& besides) {
        const auto worked = [] {
            timespec time{};
            clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
            return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
        };
        auto next = std::chrono::steady_clock::now();
        for (int i = 0; i < int(seconds * 60); i++) {
            besides();
            KeepTalking(cheat.client);
            cheat.client.Update();
            rival.client.Update();
            const double start = worked();
            Frame();
            work.push_back(worked() - start);
            std::this_thread::sleep_until(next += std::chrono::microseconds(16'666));
        }
    }

    /// Errors caused by other clients are logged 30 times at first, and then once a second.
    static void CheckErrors(std::chrono::steady_clock::time_point since) {
        const auto seconds = (std::chrono::steady_clock::now() - since) / std::chrono::seconds(1);
        std::string errors;
        int count = 0;
        for (const std::string& error : Journal::TakeErrors()) {
            errors += error.substr(0, 300) + "\n";
            count++;
        }
        EXPECT_LT(count, 30 + seconds + 10) << errors;
        EXPECT_EQ(errors.find("EachFrame"), std::string::npos) << errors;
        EXPECT_EQ(errors.find("a routine of"), std::string::npos) << errors;
    }

    Cheat cheat;
    Guest rival;
    std::deque<Realtime::View*> made;
    std::vector<double> work;  // CPU time of each of the game's frames, in ms
    int calls = 0;
    bool hasEnded = false;
};

TEST_P(ModifiedClient, CannotHurtTeammatesOrSlowTheirGameDown) {
    const RoomPlayer& own = RoomService::Client().LocalPlayer();
    const Team team = PlayerProps::GetTeam(own);
    LetIn(cheat.client, team);
    LetIn(rival.client, TeamExtensions::Opposite(team));
    Spawn(team);
    Player::Hit::HitData hit;
    hit.WeaponId = Inventory::WeaponId::M4;
    hit.BoneHits.resize(1);
    hit.BoneHits[0].Damage = 1000;
    cheat.nonsense.messages = {WriteMessage(hit), WriteMessage(Inventory::WeaponDropMessage()),
                               WriteMessage(Inventory::WeaponTakeMessage()), WriteMessage(RewardMessage())};
    Play(1, [] {});
    Journal::TakeErrors();  // errors about missing services
    work.clear();

    constexpr float seconds = 4;
    const auto start = std::chrono::steady_clock::now();
    int frame = 0, minHealth = 100;
    Play(seconds, [&] {
        if (++frame % 10 == 0) CallAll();
        if (frame % 5 == 0) MakeObjects();
        if (!GameController::Instance()->LocalPlayer()) return;
        minHealth = std::min(minHealth, Player::PlayerPropertyKeys::Health(own));
    });
    EXPECT_GT(calls, 300);
    EXPECT_EQ(minHealth, 100);
    EXPECT_EQ(PlayerProps::GetDeaths(own), 0);

    // From now on, the modified client may be on either team, so the player may die.
    Play(seconds, [&] {
        if (++frame % 3 == 0) ChangeProperties();
    });
    // On a slow machine, all frames are slow. The longest is ignored, because the machine may have paused.
    std::ranges::sort(work);
    const double usual = work[work.size() / 2], secondLongest = work[work.size() - 2];
    EXPECT_LT(secondLongest, std::max(300.0, 30 * usual))
        << "a frame took 300 ms, and 30 times as long as usual";

    CheckErrors(start);
    EXPECT_FALSE(hasEnded);
    EXPECT_TRUE(RoomService::Client().InRoom() && cheat.client.InRoom());
    EXPECT_GT(GameController::Instance()->CurrentStateId(), State::StateIds::WaitingForPlayers);
}

/// The modified client has created the room, and all the objects that only a master client creates.
class ModifiedMaster : public ModifiedClient {
  protected:
    void SetUp() override {
        Realtime::Client& master = cheat.client;
        master.Connect("127.0.0.1", server.Port(), "", Version);
        ASSERT_TRUE(RunUntil([&] { return master.Update(), master.IsConnected(); }));
        master.CreateRoom("match", Options(), {});
        ASSERT_TRUE(RunUntil([&] { return master.Update(), master.InRoom(); }));
        std::vector<std::string> names{"GameRpcHelper", "NextLevelVoteRpcHelper", "RadarManager",
                                       "ChatManager"};
        if (IsDefuse()) names.insert(names.end(), {"WeaponDropManager", "BombManager"});
        for (const std::string& name : names) {
            ASSERT_TRUE(master.InstantiateRoomObject(name, {}, {}, 0, {Inventory::WeaponId::G22}));
        }
        Realtime::Table state{{RoomProps::StateKey, State::StateIds::Warmup}};
        RoomProps::WriteStateStartTime(state, master.ServerTime());
        master.SetRoomProperties(state);
        master.Update();
        Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
        Finish(RoomOperations::JoinRoom("match", {}, false));
        EnterMatch();
    }

    static bool IsDefuse() { return GetParam() == std::string_view("Defuse"); }

    /// Returns a room property of the match with a random value, mostly of the type that games expect.
    std::pair<const char*, Value> Property() {
        Nonsense& nonsense = cheat.nonsense;
        const auto byte = [&] { return uint8_t(nonsense.RandomBelow(256)); };
        const auto player = [&] {
            return Realtime::MakeTable({{"team", byte()}, {"score", nonsense.Whole()}, {"badge", byte()}});
        };
        const double time = nonsense.Of<double>({0, -1e300, 1e300, 1e6, cheat.client.ServerTime()});
        const Value win = Realtime::MakeTable({{"team", byte()},
                                               {"mvp", nonsense.Whole()},
                                               {"mvpCode", byte()},
                                               {"draw", nonsense.Chance(0.5)}});
        const std::pair<const char*, Value> all[] = {
            {"stateStart", time},
            {"roundStart", time},
            {"CtScore", nonsense.Whole()},
            {"TrLosses", nonsense.Whole()},
            {"round", nonsense.Whole()},
            {"bomberId", nonsense.Whole()},
            {"winTeam", win},
            {"finalWinTeam", win},
            {"finalPlayers", Realtime::MakeTable({{1, player()}, {2, player()}, {-5, player()}})},
            {"winPlayers", Realtime::Ints{2, nonsense.RandomBelow(4)}},
            {"matchMvp", nonsense.Whole()},
            {"voteLevels", Realtime::MakeTable({{0, nonsense.Text()}, {1, nonsense.Text()}})},
            {"voteResult", nonsense.Text()},
            {"nextRoom", nonsense.Text()},
            {RoomProps::LevelKey, nonsense.Text()}};
        auto property = all[nonsense.RandomBelow(std::size(all))];
        if (nonsense.Chance(0.2)) property.second = nonsense.Chance(0.3) ? Value() : Value(List{1});
        return property;
    }
};

TEST_P(ModifiedMaster, CannotStopTheGamesOfOtherPlayers) {
    Play(1, [] {});
    Journal::TakeErrors();  // errors about missing services
    Nonsense& nonsense = cheat.nonsense;
    nonsense.messages = {Bytes(30, 1)};
    const std::vector<std::string> names = RoomService::PrefabCache().Keys();
    const auto write = [&](const char* key, const Value& value) {
        cheat.client.SetRoomProperties({{key, value}});
    };
    using State::StateIds;
    const uint8_t fight = IsDefuse() ? StateIds::RoundRunning : StateIds::Running;
    const std::vector<uint8_t> states{
        77,    StateIds::Warmup,      StateIds::RoundStarting,  StateIds::BombPlanted, StateIds::RoundEnding,
        fight, StateIds::Winners,     StateIds::Statistics,     StateIds::LevelUp,     StateIds::Reward,
        fight, StateIds::RoundEnding, StateIds::NextLevelVoting};
    const auto start = std::chrono::steady_clock::now();
    int frame = 0;
    Play(6, [&] {
        if (++frame % 4 != 0) return;
        const auto [key, value] = Property();
        write(key, value);
        // None of these states leads to the next match, for which the player would leave this one.
        if (frame % 16 == 0) write(RoomProps::StateKey, nonsense.Of(states));
        if (frame % 64 == 0) write(RoomProps::StateKey, List{1});
        if (frame % 20 == 0) {
            cheat.client.InstantiateRoomObject(nonsense.Of(names), {}, {}, 0, {nonsense.Anything()});
        }
        if (frame % 40 == 0) CallAll();
    });
    CheckErrors(start);

    // The match can still continue, as it must for the next master.
    write(RoomProps::LevelKey, "nowhere");
    write("stateStart", cheat.client.ServerTime());
    write(RoomProps::StateKey, fight);
    const auto isRunning = [=] { return GameController::Instance()->CurrentStateId() == fight; };
    Play(1, [] {});
    for (int i = 0; i < 30 && !isRunning(); i++) Play(1, [] {});  // earlier changes arrive first
    EXPECT_TRUE(isRunning());
    EXPECT_FALSE(hasEnded);
    Journal::TakeErrors();
}
INSTANTIATE_TEST_SUITE_P(Modes, ModifiedMaster, testing::Values("Deathmatch", "Defuse"));

INSTANTIATE_TEST_SUITE_P(Modes, ModifiedClient, testing::Values("Deathmatch", "Defuse", "ArmsRace"));

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
