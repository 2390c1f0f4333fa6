#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <vector>

#include "app/Options.h"
#include "app/Window.h"
#include "engine/scene/World.h"

namespace App {

/// The running game: the engine's world with a window, or with a picture in memory that scripts look at.
class Game {
  public:
    explicit Game(const Options& options);

    /// Plays until the player or the script ends it.
    void Run();

  private:
    using Clock = std::chrono::steady_clock;

    void PrepareDevice(const Options& options);
    void RunScript();
    /// False when the game has ended.
    bool RunFrame();
    /// What has been drawn, to the player and to a script that takes a picture.
    void ShowFrame();
    /// Waits for the right moment; the length of the frame that follows, in seconds.
    float AwaitFrame();
    /// False when a script plays and nothing outside takes part: then frames come as fast as they can, and
    /// each is as long as the others.
    bool KeepsPace() const;
    Engine::Picture TakePicture();

    const Options _options;
    // The world goes first: its objects may need the others until their last hook.
    std::unique_ptr<Window> _window;
    std::unique_ptr<Engine::World> _world;
    Clock::time_point _lastFrame = Clock::now();
    std::vector<float> _frameTimes;       // milliseconds, for the script
    Engine::Picture* _picture = nullptr;  // that it takes of this frame
};

}  // namespace App
