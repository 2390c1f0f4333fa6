#pragma once

#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/player/movement/MovementMath.h"
#include "tarnwick/player/movement/StateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

class MovementStateMachine;

/// Base of the states of a player's movement. OnTick sets MovementMath::stepDisplacement; then the player is
/// moved.
///
/// On the ground, a tick can change the state twice, and the last change counts: if a player presses jump and
/// crouch together, WalkState changes to a crouch, and IdleState to a jump.
class MovementState : public MachineState<MovementStateId> {
  public:
    MovementState(MovementStateId id, MovementStateMachine& machine, MovementController& player)
        : MachineState(id), _machine(machine), _player(player) {}

    float Now() const override { return _player.GetTime(); }

  protected:
    MovementStateMachine& Machine() const { return _machine; }
    MovementController& Player() const { return _player; }
    MovementMath& Math() const { return _player.Math(); }
    const MovementTuning& Tuning() const { return _player.Tuning(); }
    const MovementInput& Input() const { return _player.GetInput(); }
    float DeltaTime() const { return _player.GetDeltaTime(); }
    /// The player's object, which turns with the aim.
    Ref<Transform> Root() const { return _player.GetBodyTransform(); }
    /// The model on that object, which may face another way.
    Ref<Transform> Model() const { return _player.Model(); }

    bool ComesFrom(MovementStateId id) const;
    /// The direction in which the player wants to go, in the world. At most 1 long.
    Vector3 InputDirection() const;
    void SetCapsule(float height, const Vector3& center) const;
    void SetStandingCapsule() const;
    /// Whether there is room to stand up. Without this check, the player's head would be in the ceiling, and
    /// they could see and shoot through it but not walk.
    bool HasRoomToStand() const;

  private:
    MovementStateMachine& _machine;
    MovementController& _player;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
