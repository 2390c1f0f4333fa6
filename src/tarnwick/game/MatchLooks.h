#pragma once

#include "engine/scene/Routine.h"

namespace Vornhelm::Tarnwick::Game {

/// What the surfaces of a match look like, as far as a driver cares.
///
/// It finishes a program for each look, and keeps it from one start to the next. In the first match after the
/// first start, all of them together would take longer than everything else on the way into the level.
class MatchLooks {
  public:
    /// Has the driver finish them, one at a time, as the frame waits for it. In the menu only while nothing
    /// moves there, or while the player waits for a room; on a loading screen without a rest. Ends when all
    /// are there: then it takes no time.
    static Engine::Routine PrepareRoutine(bool isInMenu);
};

}  // namespace Vornhelm::Tarnwick::Game
