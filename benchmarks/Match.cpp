#include <unistd.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <deque>
#include <filesystem>
#include <fstream>
#include <thread>

#include "PlainDrawing.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ColorGrading.h"
#include "engine/drawing/DrawingSystem.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/MeshFilter.h"
#include "engine/math/Random.h"
#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/Device.h"
#include "realtime/client/Traffic.h"
#include "servers/LocalServices.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/core/ServiceSettings.h"
#include "tarnwick/game/MatchShaders.h"
#include "tarnwick/main/StartUp.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/sync/PlayerSnapshot.h"
#include "tarnwick/room/RoomService.h"

namespace {

using namespace Engine;
using namespace std::chrono_literals;
using namespace Vornhelm::Tarnwick;

constexpr char Address[] = "127.3.0.2";

/// Another player in the room, who does what the local player does, but in another place.
struct Mirror : Realtime::ObjectPool {
    struct Body : Realtime::View {
        Vector3 place;
        void OnWriteStream(Realtime::List& values, const Realtime::MessageInfo&) override {
            const auto own = Player::PlayerManager::Instance()->LocalPlayer();
            if (!own) return;
            const auto snapshot = own->CreateSnapshot();
            snapshot->Movement->Position = place;
            values.emplace_back(WriteMessage(*snapshot));
        }
    };

    Mirror() {
        client.SetNickName("Somebody");
        client.SetObjectPool(this);
    }
    Realtime::View* Instantiate(const std::string&, const Vector3&, const Quaternion&) override {
        return &bodies.emplace_back();
    }
    void Destroy(Realtime::View&) override {}

    void Spawn(Game::Team team, const Vector3& place) {
        client.SetPlayerProperties(client.LocalPlayer(), {{Game::PlayerProps::TeamKey, team}});
        auto& body =
            dynamic_cast<Body&>(*client.Instantiate(team == Game::Team::Ct ? "Ct_g1" : "Tr_r1", place, {}));
        body.place = place;
        body.SetStreaming(true);
        client.Call(body, "InstantiateViaServer", {100, 100, true, false, 0.0f}, true);
    }

    std::deque<Body> bodies;  // of all players in the room
    Realtime::Client client;
};

/// Runs a measurement with these environment variables in a process of its own, which holds nothing that
/// other measurements have left behind.
double RunAlone(const char* name, const std::string& variables = "") {
    const std::string self = std::filesystem::canonical("/proc/self/exe");
    const std::string command =
        Format("MEASURED_ALONE=yes {0} '{1}' '{2}' 2> /dev/null", variables, self, name);
    double value = 0;
    std::FILE* const output = popen(command.c_str(), "r");
    if (!output || std::fscanf(output, (name + std::string(" %lf")).c_str(), &value) != 1)
        throw InvalidOperationError("the separate process printed no result");
    pclose(output);
    return value;
}
bool IsAlone() {
    return std::getenv("MEASURED_ALONE") != nullptr;
}

/// A deathmatch in the quarry. The local player holds a gun and sees all players whom `FillView` adds.
class Match {
  public:
    /// With `isDrawn`, the way into the match is drawn as well, in real time. With `waitsInMenu`, the match's
    /// shaders are compiled before that, as if the player had waited in the menu.
    explicit Match(bool isDrawn = false, bool waitsInMenu = false) {
        ServiceAddress::Current().host = Address;
        Assets::SetFolder("assets");
        Device::Current().dataFolder = Device::Current().cacheFolder = _folder;
        Device::Current().screen.SetResolution(1280, 720);
        Device::Current().memory = 4000;  // MB, enough for high quality
        CredentialStore::SetDesktop(nullptr);
        Random::Shared() = Random(1);
        world.SetDrawn(isDrawn);
        world.System<CanvasSystem>();
        Main::StartUp::Run();
        if (waitsInMenu) WaitInMenu();
        Scene::Load("GameTest");  // signs in and finds a room
        RunUntil([] { return RoomService::Client().InRoom(); });
        const auto isInLevel = [] {
            const auto controls = Controls::PlayerControls::Instance();
            return controls && controls->GetPlayer();
        };
        const int keptBefore = CountKeptPrograms();
        const auto start = Clock::now();
        isDrawn ? RunInRealTime(isInLevel) : RunUntil(isInLevel);
        secondsToEnter = std::chrono::duration<double>(Clock::now() - start).count();
        programsToEnter = CountKeptPrograms() - keptBefore;
        Controls::PlayerControls::Instance()->SetSourceType(Controls::InputSourceType::Keyboard);
        const auto own = Controls::PlayerControls::Instance()->GetPlayer()->GetTransform();
        own->SetPosition({30, 0.1f, -20});
        own->SetRotation(Quaternion::Euler(0, -8, 0));
    }
    ~Match() { std::filesystem::remove_all(_folder); }

    /// Adds other players, from near to far.
    void FillView(int count = 9) {
        for (int i = 0; i < count; i++) {
            Mirror& mirror = _mirrors.emplace_back();
            Join(mirror);
            mirror.Spawn(i < 4 ? Game::Team::Ct : Game::Team::Tr,
                         {29.5f + float(i % 3 - 1) * (1.2f + float(i) * 0.3f) - float(i) * 0.3f, 0,
                          -15.5f + float(i) * 2});
        }
        RunUntil([&] {
            return std::ranges::all_of(_mirrors, [](const Mirror& mirror) {
                return bool(Player::PlayerManager::Instance()->FindPlayer(
                    mirror.client.LocalPlayer()->ActorNumber()));
            });
        });
        for (int i = 0; i < 90; i++) Frame();
    }

    void UpdateOthers() {
        for (Mirror& mirror : _mirrors) mirror.client.Update();
    }
    void Frame() {
        UpdateOthers();
        world.RunFrame(1.0f / 60);
    }
    /// Runs in real time.
    void RunFor(std::chrono::seconds time) {
        const auto end = Clock::now() + time;
        for (auto next = Clock::now(); next < end; next += 16'667us) {
            std::this_thread::sleep_until(next);
            Frame();
        }
    }
    void DrawFrame() {
        world.RunFrame(1.0f / 60);
        device.Present();
    }

    /// Saves a picture of what is measured, if the environment variable PICTURES names a folder.
    void KeepPicture(const char* name) {
        if (const char* const folder = std::getenv("PICTURES"))
            WritePictureFile(Format("{0}/{1}.png", folder, name), device.Screen().Read());
    }

    GraphicsDevice device{1280, 720};
    World world;
    double secondsToEnter = 0;  // from entering the room until the player is in the level
    int programsToEnter = 0;    // shaders compiled in that time, if MESA_SHADER_CACHE_DIR is set

  private:
    using Clock = std::chrono::steady_clock;

    /// Draws frames until the match's shaders are compiled, which happens while players are in the menu.
    void WaitInMenu() {
        while (!world.System<Game::MatchShaders>().AreReady()) DrawFrame();
    }

    static int CountKeptPrograms() {
        const char* const folder = std::getenv("MESA_SHADER_CACHE_DIR");
        if (!folder) return 0;
        std::this_thread::sleep_for(100ms);  // another thread writes them
        const std::filesystem::recursive_directory_iterator files(folder);
        return int(std::ranges::count_if(files, [](const auto& file) { return file.is_regular_file(); }));
    }

    void Join(Mirror& mirror) {
        mirror.client.Connect(Address, Realtime::DefaultPort,
                              ServiceSettings::Instance()->RoomApplicationId(),
                              Device::Current().applicationVersion);
        RunUntil([&] { return mirror.client.IsConnected(); });
        mirror.client.JoinRoom(RoomService::CurrentRoom().name);
        RunUntil([&] { return mirror.client.InRoom(); });
    }

    template <class Condition>
    void RunUntil(Condition condition) {
        const auto end = std::chrono::steady_clock::now() + 60s;
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end)
                throw InvalidOperationError("the match does not start");
            Frame();
            std::this_thread::sleep_for(1ms);
        }
    }

    /// Runs as on a display with 60 frames per second.
    template <class Condition>
    void RunInRealTime(Condition condition) {
        for (auto last = Clock::now(); !condition();) {
            std::this_thread::sleep_until(last + 16ms);
            const auto now = Clock::now();
            world.RunFrame(std::chrono::duration<float>(now - std::exchange(last, now)).count());
            device.Present();
        }
    }

    const std::filesystem::path _folder = std::filesystem::temp_directory_path() / NewGuid();
    const Servers::LocalServices _services{
        {.address = Address, .store = _folder / "store", .assets = "assets/Services"}};
    std::deque<Mirror> _mirrors;
};

const Measure entering("match: from the room into the level", [] {
    const Match match(true);
    return Result{.value = match.secondsToEnter, .unit = "s", .limit = 2};
});

const Measure enteringRested("match: the same after a rest in the menu", [] {
    const Match match(true, true);
    return Result{.value = match.secondsToEnter, .unit = "s", .limit = 2};
});

/// Measured without cached shaders, as on a device on which the game has never run. Nearly all shaders must
/// be ready when the player leaves the menu, so that the first match starts as fast as later ones.
constexpr char FirstPrograms[] = "first match: shaders compiled on the way in";
const Measure firstPrograms(FirstPrograms, [] {
    constexpr double limit = 10;
    if (IsAlone())
        return Result{.value = double(Match(true, true).programsToEnter), .unit = "", .limit = limit};
    const auto cache = std::filesystem::temp_directory_path() / NewGuid();
    std::filesystem::create_directory(cache);
    const double count = RunAlone(FirstPrograms, Format("MESA_SHADER_CACHE_DIR='{0}'", cache.string()));
    std::filesystem::remove_all(cache);
    return Result{.value = count, .unit = "", .limit = limit};
});

const Measure duelFrame("match: a frame with one other player in view", [] {
    Match match;
    match.FillView(1);
    match.world.SetDrawn(true);
    for (int i = 0; i < 70; i++) match.DrawFrame();
    return CompareWithDriver([&] { match.DrawFrame(); }, 1.1);
});

const Measure busyFrame("match: a frame with nine others in view", [] {
    Match match;
    match.FillView();
    match.world.SetDrawn(true);
    for (int i = 0; i < 70; i++) match.DrawFrame();
    match.KeepPicture("Match");
    return CompareWithDriver([&] { match.DrawFrame(); }, 1.4);
});

const Measure gradedFrame("match: the same with colour grading", [] {
    Match match;
    match.FillView();
    match.world.SetDrawn(true);
    const auto grading = Camera::Main()->GetComponent<ColorGrading>();
    grading->SetLookUpTexture(Assets::Load<Texture>("Effects/LookDeath"));
    for (int i = 0; i < 70; i++) match.DrawFrame();
    match.KeepPicture("MatchAtDeath");
    const auto draw = [&] {
        grading->SetBlendAmount(grading->BlendAmount() > 0.9f ? 0 : grading->BlendAmount() + 0.01f);
        match.DrawFrame();
    };
    return CompareWithDriver(draw, 1.4);
});

/// Returns the time of a frame that is not drawn.
double MeasureLogic(int others) {
    Match match;
    match.FillView(others);
    constexpr int count = 12;  // physics does not run in every frame
    const auto run = [&] {
        for (int i = 0; i < count; i++) match.world.RunFrame(1.0f / 60);
    };
    return Milliseconds(run, [&] { match.Frame(); }) / count;
}
const Measure logic("match: the game's own work with ten players",
                    [] { return Result{.value = MeasureLogic(9), .unit = "ms", .limit = 1}; });
const Measure duelLogic("match: the same with two",
                        [] { return Result{.value = MeasureLogic(1), .unit = "ms", .limit = 0.3}; });

Result SeeOthersAppear() {
    Match match;
    match.world.SetDrawn(true);
    for (int i = 0; i < 70; i++) match.DrawFrame();
    match.world.SetDrawn(false);
    match.FillView();
    match.world.SetDrawn(true);
    double longest = 0;
    for (int i = 0; i < 30; i++) {
        const auto start = std::chrono::steady_clock::now();
        match.DrawFrame();
        longest = std::max(
            longest,
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    return Result{.value = longest, .unit = "ms", .yardstick = MeasurePlainDrawing(), .limit = 2.5};
}
const Measure firstSight("match: longest frame as the others appear", [] {
    // Something that was not prepared delays the first sight in every run, other work on the machine only in
    // some.
    return std::ranges::min({SeeOthersAppear(), SeeOthersAppear(), SeeOthersAppear()}, {}, &Result::value);
});

/// A point in time, or the time between two, for the game's main thread, in ms.
struct Moment {
    double passed = 0;
    // CPU time: excludes waiting for a processor, or for the threads that draw if there is no graphics card.
    double worked = 0;

    static Moment Now() {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        const std::chrono::duration<double, std::milli> passed =
            std::chrono::steady_clock::now().time_since_epoch();
        return {passed.count(), double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6};
    }
    Moment operator-(const Moment& start) const { return {passed - start.passed, worked - start.worked}; }
};

/// Returns how long the threads of this process have waited for a processor so far, in ms.
double QueuedSoFar() {
    double nanoseconds = 0;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        double worked = 0, queued = 0;
        std::ifstream(thread.path() / "schedstat") >> worked >> queued;
        nanoseconds += queued;
    }
    return nanoseconds / 1e6;
}

/// Measures where the time of a frame goes, to explain long ones.
class FrameParts {
  public:
    explicit FrameParts(World& world) : _renderer(*world.System<DrawingSystem>().GetSceneRenderer()) {
        constexpr std::array stages{World::Stage::Messages, World::Stage::Animate, World::Stage::Layout,
                                    World::Stage::Draw};
        for (size_t i = 0; i < stages.size(); i++)
            world.AddWork(stages[i], [this, i] { _ends[i + 1] = Moment::Now(); });
    }
    FrameParts(const FrameParts&) = delete;

    void Begin() {
        _redraws = _renderer.Shadows().GetStatistics().levelRedraws;
        _programs = _renderer.GetStatistics().programs;
        _queued = QueuedSoFar();
        _ends.front() = Moment::Now();
    }
    Moment End() {
        _ends.back() = Moment::Now();
        return _ends.back() - _ends.front();
    }
    /// Describes the frame that has just ended.
    std::string Describe(int frame) const {
        constexpr std::array names{"physics and messages", "the game", "layout", "drawing", "the rest"};
        std::string text = Format("frame {0}", frame);
        for (size_t i = 0; i < names.size(); i++) {
            const Moment part = _ends[i + 1] - _ends[i];
            std::array<char, 100> words{};
            std::snprintf(words.data(), words.size(), ", %s %.1f ms (%.1f of CPU time)", names[i],
                          part.passed, part.worked);
            text += words.data();
        }
        return text +
               Format("; {0} full shadow redraws, {1} new shader programs, {2} ms waiting for a processor",
                      _renderer.Shadows().GetStatistics().levelRedraws - _redraws,
                      _renderer.GetStatistics().programs - _programs, int(QueuedSoFar() - _queued));
    }

  private:
    SceneRenderer& _renderer;
    std::array<Moment, 6> _ends;
    double _queued = 0;
    int _redraws = 0, _programs = 0;
};

/// The longest frame in a minute of play, and the most CPU time that the main thread needed for one.
struct LongestFrame {
    double time = 0, work = 0, yardstick = 0;  // ms
};
const LongestFrame& FindLongestFrame() {
    static const LongestFrame longest = [] {
        Match match(true);
        match.FillView();
        Controls::PlayerControls::Instance()->SetSourceType(Controls::InputSourceType::InputSimulator);
        FrameParts parts(match.world);
        std::string longest, maxWork;
        LongestFrame found;
        for (int i = 0; i < 60 * 60; i++) {
            match.UpdateOthers();
            parts.Begin();
            match.DrawFrame();
            const Moment frame = parts.End();
            if (i <= 60) continue;
            if (frame.passed > found.time) {
                found.time = frame.passed;
                longest = parts.Describe(i);
            }
            if (frame.worked > found.work) {
                found.work = frame.worked;
                maxWork = parts.Describe(i);
            }
        }
        std::fprintf(stderr, "longest frame: %s\nmost CPU time: %s\n", longest.c_str(), maxWork.c_str());
        found.yardstick = MeasurePlainDrawing();
        return found;
    }();
    return longest;
}
const Measure longestFrame("match: longest frame in a minute of play", [] {
    const LongestFrame& longest = FindLongestFrame();
    // No limit: on a shared machine, most of this is waiting for other processes.
    return Result{.value = longest.time, .unit = "ms", .yardstick = longest.yardstick};
});
const Measure maxWork("match: most CPU time in a frame of that minute", [] {
    const LongestFrame& longest = FindLongestFrame();
    // The limit is higher than that of `busyFrame`: this is the slowest of many frames, not the fastest.
    return Result{.value = longest.work, .unit = "ms", .yardstick = longest.yardstick, .limit = 1.75};
});

/// Returns what a second of a match costs each of the ten players in mobile data, both directions together.
/// All of them are in this process.
const Realtime::Traffic& TrafficOfSecond() {
    static const Realtime::Traffic traffic = [] {
        constexpr int seconds = 20;
        Match match;
        match.FillView();
        Controls::PlayerControls::Instance()->SetSourceType(Controls::InputSourceType::InputSimulator);
        match.RunFor(3s);
        const Realtime::Traffic before = Realtime::Traffic::SoFar();
        match.RunFor(std::chrono::seconds(seconds));
        const Realtime::Traffic after = Realtime::Traffic::SoFar();
        return Realtime::Traffic{(after.bytes - before.bytes) / (10 * seconds),
                                 (after.datagrams - before.datagrams) / (10 * seconds)};
    }();
    return traffic;
}
const Measure data("match: data per second, one of ten players", [] {
    return Result{.value = double(TrafficOfSecond().bytes) / 1000, .unit = "KB", .limit = 25};
});
const Measure datagrams("match: datagrams per second for the same", [] {
    return Result{.value = double(TrafficOfSecond().datagrams), .unit = "", .limit = 80};
});

/// Includes the services and the other players, but they are small.
constexpr char Memory[] = "match: memory of a client with ten players";
const Measure memory(Memory, [] {
    double megabytes = 0;
    if (IsAlone()) {
        Match match(true);
        match.FillView();
        for (int i = 0; i < 70; i++) match.DrawFrame();
        std::ifstream pages("/proc/self/statm");
        pages >> megabytes >> megabytes;  // the second number is the resident memory
        megabytes *= double(sysconf(_SC_PAGESIZE)) / (1 << 20);
    } else {
        megabytes = RunAlone(Memory);
    }
    return Result{.value = megabytes, .unit = "MB", .limit = 500};
});

}  // namespace
