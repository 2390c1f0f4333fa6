#include "app/Game.h"

#include <fstream>
#include <iostream>
#include <thread>

#include "app/Folders.h"
#include "engine/audio/AudioSystem.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/math/Random.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/RealTimeWork.h"
#include "engine/scene/Assets.h"
#include "engine/script/ScriptDriver.h"
#include "engine/system/Application.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/Device.h"
#include "engine/text/Localization.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/game/MatchRecord.h"
#include "tarnwick/main/StartUp.h"
#include "tarnwick/room/RoomService.h"

namespace App {
namespace {

using namespace Engine;
using namespace std::chrono_literals;

/// Frames per second without a window.
constexpr float HeadlessRate = 30;

/// Shows a level from above if the game starts in one: levels have no camera, because matches bring their
/// own. All levels are centred on the origin and of similar size.
void ShowFromAbove() {
    if (SceneObject::FindAnywhere<Camera>() || !SceneObject::FindAnywhere<Renderer>()) return;
    const Ref<Camera> camera = SceneObject::CreateWith<Camera>("Overview");
    camera->SetMain(true);
    camera->GetTransform()->SetPosition({0, 55, -65});
    camera->GetTransform()->LookAt({0, 0, -5});
}

/// Tells the room that the player has left. Otherwise it keeps their place, and their character stays in the
/// match for a while.
void LeaveRoom() {
    Realtime::Client& rooms = Vornhelm::Tarnwick::RoomService::Client();
    rooms.SetCallbackHandler(nullptr);  // nothing in the game has to react any more
    const auto end = std::chrono::steady_clock::now() + 500ms;
    if (!rooms.LeaveRoom()) return;
    while (rooms.InRoom() && std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(5ms);
        rooms.Receive();
    }
}

}  // namespace

Game::Game(const Options& options) : _options(options) {
    Journal::SetPrintsErrors(true);  // even after the game's Log has disabled the journal
    PrepareDevice(options);
    Random::Shared() = Random(options.seed);
    GraphicsDevice::SetErrorHandler([](const std::string& text) { Journal::Error(text); });
    Assets::SetFolder(AssetFolder(options));
    if (!options.isHeadless) _window = std::make_unique<Window>(options.width, options.height);
    if (!options.language.empty()) {
        Localization::SetLanguage(options.language);
    } else if (_window) {
        Localization::ChooseLanguage(Window::Languages());
    }
    _world = std::make_unique<World>();
    _world->SetDrawn(_window != nullptr);
    _world->System<CanvasSystem>();
    // Before scenes change: reading one can take seconds, during which the player sees this frame.
    _world->AddWork(World::Stage::Draw, [this] { ShowFrame(); });
    if (_window) AudioSystem::Current().OpenDevice();
    Vornhelm::Tarnwick::Main::StartUp::Run();
    Scene::Load(options.scene);
    if (options.scene != Options().scene) {
        _world->RunFrame(0);  // at its end, the scene is loaded
        ShowFromAbove();
    }
}

void Game::PrepareDevice(const Options& options) {
    Device& device = Device::Current();
    device.applicationVersion = TARNWICK_VERSION;
    device.dataFolder = DataFolder(options);
    device.cacheFolder = CacheFolder(options);
    device.DetectMemoryAndId();
    if (options.width > 0) device.screen.SetResolution(options.width, options.height);
    // A data folder that is given as an option holds everything, including the account, so that it can be
    // copied or deleted as a whole.
    if (!options.data.empty()) CredentialStore::SetDesktop(nullptr);
    Application::SetHasBrowser(!options.script);
    Vornhelm::Tarnwick::ServiceAddress::Current().host = options.server;
    Vornhelm::Tarnwick::Game::MatchRecord::SetFile(options.record);
}

void Game::Run() {
    if (_options.script) return RunScript();
    while (RunFrame()) AudioSystem::Current().DiscardOutput();  // scripts render the sound themselves
    LeaveRoom();
}

void Game::RunScript() {
    ScriptDriver driver({[this] { return RunFrame(); }, [this] { return TakePicture(); },
                         [this] { return std::exchange(_frameTimes, {}); }},
                        std::cout);
    if (*_options.script == "-") return driver.Run(std::cin);
    std::ifstream file(*_options.script);
    if (!file) throw ResourceNotFoundError("no such script: " + *_options.script);
    driver.Run(file);
}

bool Game::RunFrame() {
    const float seconds = AwaitFrame();
    const auto start = Clock::now();
    if (_window) _window->Update();
    _world->RunFrame(seconds);
    if (_options.script)
        _frameTimes.push_back(std::chrono::duration<float, std::milli>(Clock::now() - start).count());
    return !Application::IsQuitting();
}

void Game::ShowFrame() {
    if (_picture) *_picture = GraphicsDevice::Current()->Screen().Read();
    if (_window) _window->Present();
}

float Game::AwaitFrame() {
    const Screen& screen = Device::Current().screen;
    const float rate = _window ? float(std::min(screen.refreshRate, screen.targetFrameRate)) : HeadlessRate;
    // With a window, showing a frame already waits for the display. The shorter wait here is for displays
    // that don't support that.
    const std::chrono::duration<float> shortest((_window ? 0.9f : 1.0f) / rate);
    const auto end = _lastFrame + std::chrono::duration_cast<Clock::duration>(shortest);
    // Scripts sleep in short steps, because the work that they keep pace with may end in the meantime.
    const Clock::duration longest = _options.script ? 4ms : 1s;
    for (Clock::duration left; RunsInRealTime() && (left = end - Clock::now()) > 0s;) {
        std::this_thread::sleep_for(std::min(left, longest));
    }
    const auto now = Clock::now();
    const std::chrono::duration<float> passed = now - std::exchange(_lastFrame, now);
    return RunsInRealTime() ? passed.count() : 1 / rate;
}

bool Game::RunsInRealTime() const {
    return _window || !_options.script || RealTimeWork::Exists();
}

Picture Game::TakePicture() {
    GraphicsDevice& device = GraphicsDevice::CurrentOrNew();
    device.ForceRedraw();
    if (!_window) {
        const Screen& screen = Device::Current().screen;
        device.ResizeScreen(screen.width, screen.height);
        device.SetSamples(4);  // smooth edges, as graphics cards draw them
    }
    Picture picture;
    _world->SetDrawn(true);
    _picture = &picture;
    RunFrame();
    _picture = nullptr;
    _world->SetDrawn(_window != nullptr);
    return picture;
}

}  // namespace App
