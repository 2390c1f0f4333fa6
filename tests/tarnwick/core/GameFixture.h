#pragma once

#include "engine/scene/WorldFixture.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/MainThreadScheduler.h"

namespace Vornhelm::Tarnwick {

/// A world after the start of the game, so that coroutines can resume on the main thread.
class GameTest : public WorldTest {
  protected:
    GameTest() { world.RunStartUps(); }
};

}  // namespace Vornhelm::Tarnwick
