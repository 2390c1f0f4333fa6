#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Routine.h"

namespace Vornhelm::Tarnwick::Game {

/// The files that every match loads, such as those of all weapons. Worker threads read them while the player
/// still waits for a room, so that he stands in the level soon after it is found.
class MatchFiles {
  public:
    /// For when the menu stands: the first match after the start finds a cold disk.
    static void FetchFromDisk();
    /// Does nothing when they are being read already.
    static void ReadAhead();
    /// The match has loaded them, or there will be none.
    static void Drop() { _reading = nullptr; }

    /// A match shows few of the menu's pictures: their pixels make room for it, and are read again by worker
    /// threads while the player leaves.
    static void DropMenuPictures();
    static void FetchMenuPictures();

  private:
    static inline std::shared_ptr<Engine::Operation> _reading;
};

}  // namespace Vornhelm::Tarnwick::Game
