#pragma once

#include "engine/scene/Routine.h"

namespace Vornhelm::Tarnwick::Game {

/// What the surfaces of a match look like, as far as a driver cares.
///
/// It finishes a program for each look, and keeps it from one start to the next. In the first match after the
/// first start, all of them together would take longer than everything else on the way into the level.
class MatchLooks {
  public:
    /// Has the driver finish them while the player is in the menu: one at a time, as the frame waits for it,
    /// and only while he does nothing. Ends when all are there.
    static Engine::Routine PrepareRoutine();
};

}  // namespace Vornhelm::Tarnwick::Game
