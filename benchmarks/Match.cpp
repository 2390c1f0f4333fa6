#include <deque>
#include <filesystem>
#include <thread>

#include "Measure.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ColorGrading.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/math/Random.h"
#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/Device.h"
#include "servers/LocalServices.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/core/ServiceSettings.h"
#include "tarnwick/game/PlayerProps.h"
#include "tarnwick/main/StartUp.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/sync/PlayerSnapshot.h"
#include "tarnwick/room/RoomService.h"

namespace {

using namespace Engine;
using namespace std::chrono_literals;
using namespace Vornhelm::Tarnwick;

constexpr char kAddress[] = "127.3.0.2";

/// Another player of the room. He does what the own player does, but somewhere else.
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
        client.SetPlayerProperties(client.LocalPlayer(), {{Game::PlayerProps::TeamKey, int32_t(team)}});
        auto& body =
            dynamic_cast<Body&>(*client.Instantiate(team == Game::Team::Ct ? "Ct_g1" : "Tr_r1", place, {}));
        body.place = place;
        body.SetStreaming(true);
        client.Call(body, "InstantiateViaServer", {100, 100, true, false, 0.0f}, true);
    }

    std::deque<Body> bodies;  // also those of all others
    Realtime::Client client;
};

/// A deathmatch of ten in the quarry. The own player, with a gun in his hands, sees all others.
class Match {
  public:
    Match() {
        ServiceAddress::Current().host = kAddress;
        Assets::SetFolder("assets");
        Device::Current().dataFolder = Device::Current().cacheFolder = _folder;
        Device::Current().screen.SetResolution(1280, 720);
        CredentialStore::SetPlace(CredentialStore::Place::File);
        Random::Shared() = Random(1);
        world.SetDrawn(false);
        world.System<CanvasSystem>();
        Main::StartUp::Run();
        Scene::Load("GameTest");  // signs in and finds a room
        RunUntil([] {
            const auto controls = Controls::PlayerControls::Instance();
            return controls && controls->GetPlayer();
        });
        Controls::PlayerControls::Instance()->SetSourceType(Controls::InputSourceType::Keyboard);
        const auto own = Controls::PlayerControls::Instance()->GetPlayer()->GetTransform();
        own->SetPosition({30, 0.1f, -20});
        own->SetRotation(Quaternion::Euler(0, -8, 0));
    }
    ~Match() { std::filesystem::remove_all(_folder); }

    /// Nine others appear, from near to far.
    void FillView() {
        for (int i = 0; i < 9; i++) {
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

    void Frame() {
        for (Mirror& mirror : _mirrors) mirror.client.Update();
        world.RunFrame(1.0f / 60);
    }
    void DrawFrame() {
        world.RunFrame(1.0f / 60);
        device.Present();
    }

    /// Keeps what is measured in the folder that the variable PICTURES names.
    void KeepPicture(const char* name) {
        if (const char* const folder = std::getenv("PICTURES"))
            WritePictureFile(Format("{0}/{1}.png", folder, name), device.Screen().Read());
    }

    GraphicsDevice device{1280, 720};
    World world;

  private:
    void Join(Mirror& mirror) {
        mirror.client.Connect(kAddress, Realtime::DefaultPort,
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
                throw InvalidOperationError("the match does not begin");
            Frame();
            std::this_thread::sleep_for(1ms);
        }
    }

    const std::filesystem::path _folder = std::filesystem::temp_directory_path() / NewGuid();
    const Servers::LocalServices _services{
        {.address = kAddress, .store = _folder / "store", .assets = "assets/Services"}};
    std::deque<Mirror> _mirrors;
};

const Measure busyFrame("match: a frame with ten players in view", [] {
    Match match;
    match.FillView();
    match.world.SetDrawn(true);
    for (int i = 0; i < 70; i++) match.DrawFrame();
    match.KeepPicture("Match");
    return Result{.value = Milliseconds([&] { match.DrawFrame(); }), .unit = "ms", .limit = 1000.0 / 60};
});

const Measure gradedFrame("match: the same in the colours of a death", [] {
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
    return Result{.value = Milliseconds(draw), .unit = "ms", .limit = 1000.0 / 60};
});

const Measure logic("match: the game's own work in it", [] {
    Match match;
    match.FillView();
    constexpr int count = 12;  // physics does not run in each of them
    const auto run = [&] {
        for (int i = 0; i < count; i++) match.world.RunFrame(1.0f / 60);
    };
    return Result{.value = Milliseconds(run, [&] { match.Frame(); }) / count, .unit = "ms", .limit = 1};
});

const Measure firstSight("match: the longest frame as they appear", [] {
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
    return Result{.value = longest, .unit = "ms", .limit = 33};
});

}  // namespace
