#pragma once

#include "engine/math/Vector2.h"

namespace Vornhelm::Tarnwick::Player {

/// What a player does in one frame, whether by touch, by keys or by the simulator. PlayerControls fills it
/// and gives it to PlayerController::ApplyInput. It does not travel.
struct PlayerInputSnapshot {
    float MoveX = 0;  // to the right, −1 to 1
    float MoveY = 0;  // forward
    bool Crouch = false;
    bool Reload = false;
    int WeaponSlot = -1;  // take the weapon from that slot, 1 to 5; −1: keep what is in the hand
    bool Aim = false;     // through the sight, or back
    bool Fire = false;    // the trigger is held
    bool Jump = false;
    bool Drop = false;
    bool Use = false;  // held, to plant or defuse
    bool Inspect = false;
    Engine::Vector2 Look{};  // degrees: x up, y to the right
};

}  // namespace Vornhelm::Tarnwick::Player
