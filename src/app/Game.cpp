#include "app/Game.h"

#include <fstream>
#include <iostream>
#include <thread>

#include "app/Folders.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/RealTimeWork.h"
#include "engine/scene/Assets.h"
#include "engine/script/ScriptDriver.h"
#include "engine/system/Application.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/Device.h"
#include "tarnwick/core/ServiceAddress.h"

namespace App {
namespace {

using namespace Engine;
using namespace std::chrono_literals;

/// The length of a frame when nobody looks.
constexpr std::chrono::duration<float> kHeadlessFrame{1.0f / 60};

}  // namespace

Game::Game(const Options& options) : _options(options) {
    PrepareDevice(options);
    Assets::SetFolder(AssetFolder(options));
    if (!options.isHeadless) _window = std::make_unique<Window>(options.width, options.height);
    _world = std::make_unique<World>();
    _world->SetDrawn(_window != nullptr);
    _world->System<CanvasSystem>();
    Scene::Load(options.scene);
}

void Game::PrepareDevice(const Options& options) {
    Device& device = Device::Current();
    device.applicationVersion = TARNWICK_VERSION;
    device.dataFolder = DataFolder(options);
    device.cacheFolder = CacheFolder(options);
    device.Recognise();
    if (options.width > 0) device.screen.SetResolution(options.width, options.height);
    // What a script does stays in its own folder, and opens no browser.
    Application::SetHasBrowser(!options.script);
    Vornhelm::Tarnwick::ServiceAddress::Current().host = options.server;
    if (options.script) CredentialStore::SetPlace(CredentialStore::Place::File);
}

void Game::Run() {
    if (_options.script) return RunScript();
    while (RunFrame()) {
    }
}

void Game::RunScript() {
    Journal::SetPrintsErrors(true);
    ScriptDriver driver({[this] { return RunFrame(); }, [this] { return TakePicture(); }}, std::cout);
    if (*_options.script == "-") return driver.Run(std::cin);
    std::ifstream file(*_options.script);
    if (!file) throw ResourceNotFoundError("there is no script " + *_options.script);
    driver.Run(file);
}

bool Game::RunFrame(Picture* picture) {
    const float seconds = AwaitFrame();
    if (_window) _window->Update();
    _world->RunFrame(seconds);
    if (picture) *picture = GraphicsDevice::Current()->Screen().Read();
    if (_window) _window->Present();
    return !Application::IsQuitting();
}

float Game::AwaitFrame() {
    const std::chrono::duration<float> shortest =
        _window
            ? std::chrono::duration<float>(1.0f / float(std::min(Device::Current().screen.refreshRate,
                                                                 Device::Current().screen.targetFrameRate)))
            : kHeadlessFrame;
    // A window waits for its display by itself; this is for those that do not.
    const auto next =
        _lastFrame + std::chrono::duration_cast<Clock::duration>(shortest * (_window ? 0.9f : 1.0f));
    const bool isPlayed = _window || !_options.script;
    while (Clock::now() < next && (isPlayed || RealTimeWork::Exists())) std::this_thread::sleep_for(500us);
    const auto now = Clock::now();
    const std::chrono::duration<float> passed = now - std::exchange(_lastFrame, now);
    // Without a window every frame is as long as the others, unless peers would get ahead.
    if (!isPlayed && !RealTimeWork::Exists()) return kHeadlessFrame.count();
    return isPlayed ? passed.count() : std::max(passed, kHeadlessFrame).count();
}

Picture Game::TakePicture() {
    if (!_window && !_pictureDevice) {
        const Screen& screen = Device::Current().screen;
        _pictureDevice = std::make_unique<GraphicsDevice>(screen.width, screen.height);
    }
    Picture picture;
    _world->SetDrawn(true);
    RunFrame(&picture);
    _world->SetDrawn(_window != nullptr);
    return picture;
}

}  // namespace App
