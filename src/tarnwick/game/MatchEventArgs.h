#pragma once

#include <string>

#include "engine/runtime/Error.h"

/// Arguments of the match events that `GameController` raises.
namespace Vornhelm::Tarnwick::Game {

class MatchStartedArgs {
  public:
    /// Throws OutOfRangeError if the room has no places.
    MatchStartedArgs(std::string gameMode, std::string levelName, int maxPlayers)
        : _gameMode(std::move(gameMode)), _levelName(std::move(levelName)), _maxPlayers(maxPlayers) {
        if (maxPlayers <= 0) throw Engine::OutOfRangeError("a match needs places for players");
    }

    const std::string& GameMode() const { return _gameMode; }
    const std::string& LevelName() const { return _levelName; }
    int MaxPlayers() const { return _maxPlayers; }

  private:
    std::string _gameMode;
    std::string _levelName;
    int _maxPlayers;
};

struct MatchClosingArgs {};

struct MatchEndedArgs {};

}  // namespace Vornhelm::Tarnwick::Game
