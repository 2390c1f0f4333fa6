#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Routine.h"

namespace Vornhelm::Tarnwick::Game {

/// The files that matches load, such as those of all weapons. Worker threads read them while the player is
/// still waiting for a room, so that the level loads quickly once one is found.
class MatchFiles {
  public:
    /// Called when the menu has opened, so that the first match does not find a cold disk cache.
    static void FetchFromDisk();
    /// Does nothing if called again before Drop.
    static void ReadAhead();
    /// Called when the match has loaded the files, or will not take place.
    static void Drop() { _reading = nullptr; }

    /// A match shows few of the menu's pictures, so it drops their pixels to save memory. Worker threads read
    /// them again while the player is leaving.
    static void DropMenuPictures();
    static void FetchMenuPictures();

  private:
    static inline std::shared_ptr<Engine::Operation> _reading;
};

}  // namespace Vornhelm::Tarnwick::Game
