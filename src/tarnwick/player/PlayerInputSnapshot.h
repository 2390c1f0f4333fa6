#pragma once

#include "engine/math/Vector2.h"

namespace Vornhelm::Tarnwick::Player {

/// A player's input in one frame, from touch, keyboard and mouse, or the input simulator. PlayerControls
/// passes it to PlayerController::ApplyInput. It is not sent to other clients.
struct PlayerInputSnapshot {
    float MoveX = 0;  // to the right, −1 to 1
    float MoveY = 0;  // forward
    bool Crouch = false;
    bool Reload = false;
    int WeaponSlot = -1;  // of the weapon to take, see WeaponIdExtension; −1 keeps the current one
    bool Aim = false;     // starts or stops looking through the sight
    bool Fire = false;    // the trigger is held
    bool Jump = false;
    bool Drop = false;
    bool Use = false;  // held to defuse the bomb
    bool Inspect = false;
    Engine::Vector2 Look{};  // degrees: x up, y to the right
};

}  // namespace Vornhelm::Tarnwick::Player
