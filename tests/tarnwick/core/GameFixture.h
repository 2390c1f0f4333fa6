#pragma once

#include "engine/scene/WorldFixture.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/MainThreadScheduler.h"

namespace Vornhelm::Tarnwick {

/// A world in which the game has started: awaiting code returns to the main thread.
class GameTest : public WorldTest {
  protected:
    GameTest() { world.RunStartUps(); }
};

}  // namespace Vornhelm::Tarnwick
