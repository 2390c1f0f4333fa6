#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <vector>

#include "app/Options.h"
#include "app/Window.h"
#include "engine/scene/World.h"

namespace App {

/// The running game: the engine's world, with a window or with a picture in memory that scripts can save.
class Game {
  public:
    explicit Game(const Options& options);

    /// Runs until the player or the script ends the game.
    void Run();

  private:
    using Clock = std::chrono::steady_clock;

    void PrepareDevice(const Options& options);
    void RunScript();
    /// Returns false when the game has ended.
    bool RunFrame();
    /// Shows the drawn frame to the player, and copies it for a script that takes a picture.
    void ShowFrame();
    /// Waits until the next frame is due. Returns its length in seconds.
    float AwaitFrame();
    /// Whether frames follow the clock. If a script plays without a window and there is no RealTimeWork, they
    /// run as fast as possible instead, and all have the same length.
    bool RunsInRealTime() const;
    Engine::Picture TakePicture();

    const Options _options;
    // The window outlives the world, whose objects may need it until their last hook.
    std::unique_ptr<Window> _window;
    std::unique_ptr<Engine::World> _world;
    Clock::time_point _lastFrame = Clock::now();
    std::vector<float> _frameTimes;       // milliseconds, for the script
    Engine::Picture* _picture = nullptr;  // where a script wants this frame, or null
};

}  // namespace App
