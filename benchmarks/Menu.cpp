#include <filesystem>
#include <fstream>
#include <thread>

#include "Measure.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/runtime/Guid.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/Device.h"
#include "engine/system/Process.h"
#include "servers/LocalServices.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/main/MainController.h"
#include "tarnwick/main/StartUp.h"
#include "tarnwick/main/WelcomeController.h"

namespace {

using namespace Engine;
using namespace std::chrono_literals;
using namespace Vornhelm::Tarnwick;

constexpr char Address[] = "127.3.0.1";

/// The services, and a folder for them and for one player.
struct Surroundings {
    ~Surroundings() { std::filesystem::remove_all(folder); }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    const Servers::LocalServices services{
        {.address = Address, .store = folder / "store", .assets = "assets/Services"}};
};

const Measure start("from program start to the menu", [] {
    const Surroundings surroundings;
    const std::filesystem::path script = surroundings.folder / "script";
    std::ofstream(script) << "press Safe/Play\nwait Promotion\nquit\n";
    const auto play = [&] {
        const Process game({PROGRAM, "--headless", "--server", Address, "--data",
                            surroundings.folder / "player", "--drive", script});
        while (!game.HasExited()) std::this_thread::sleep_for(1ms);
        if (game.ExitCode() != 0) throw InvalidOperationError("the game failed");
    };
    return Result{.value = Milliseconds(play) / 1000, .unit = "s", .limit = 2};
});

const Measure frame("draw a frame of the menu, 1280 x 720", [] {
    const Surroundings surroundings;
    ServiceAddress::Current().host = Address;
    Assets::SetFolder("assets");
    Device::Current().dataFolder = Device::Current().cacheFolder = surroundings.folder;
    Device::Current().screen.SetResolution(1280, 720);
    CredentialStore::SetDesktop(nullptr);

    GraphicsDevice device(1280, 720);
    World world;
    world.SetDrawn(false);
    world.System<CanvasSystem>();
    Main::StartUp::Run();
    Scene::Load("Welcome");
    world.RunFrame(0.02f);
    SceneObject::FindAnywhere<Main::WelcomeController>()->Continue();
    const auto isOpen = [] {
        const auto tab = Main::Play::PlayController::Instance();
        return tab && tab->IsOpened();
    };
    for (int i = 0; !isOpen(); i++) {
        if (i > 5'000) throw InvalidOperationError("the menu does not open");
        world.RunFrame(0.02f);
        std::this_thread::sleep_for(1ms);
    }
    world.SetDrawn(true);
    const auto draw = [&] {
        world.RunFrame(1.0f / 60);
        device.Screen().Read();  // waits for the driver
    };
    return Result{.value = Milliseconds(draw), .unit = "ms", .limit = 1000.0 / 60};
});

}  // namespace
