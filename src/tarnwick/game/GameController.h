#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// Runs the matches of one mode. Each mode's asset holds a template of its controller.
class GameController : public Component {
    REFLECTED(GameController, Component)

  public:
    /// The size of a room.
    uint8_t MaxPlayers() const { return _maxPlayers; }
    bool FriendlyFireOn() const { return _friendlyFireOn; }
    bool TeamCollisionOn() const { return _teamCollisionOn; }

  private:
    bool _teamCollisionOn = false;
    bool _friendlyFireOn = false;
    uint8_t _maxPlayers = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
