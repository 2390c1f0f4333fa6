#pragma once

#include "engine/scene/WorldFixture.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/MainThreadScheduler.h"

namespace Vornhelm::Tarnwick {

/// A world in which the game has started: code that awaits comes back to the main thread.
class GameTest : public WorldTest {
  protected:
    GameTest() { world.RunStartUps(); }

    /// Runs frames until the condition holds, for a few seconds of real time at most.
    bool RunUntil(const std::function<bool()>& condition) {
        for (int i = 0; i < 500 && !condition(); i++) {
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(condition() ? 0 : 10));
        }
        return condition();
    }
};

}  // namespace Vornhelm::Tarnwick
