#pragma once

#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/player/movement/MovementMath.h"
#include "tarnwick/player/movement/StateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

class MovementStateMachine;

/// Base of the ways in which a player moves. Its OnTick writes MovementMath::stepDisplacement; then he is
/// moved.
///
/// A tick goes on to its end after it has changed the state, so the last change in it counts: who jumps and
/// crouches at once, crouches.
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
    /// His object, which turns with his aim.
    Ref<Transform> Root() const { return _player.GetBodyTransform(); }
    /// What stands for him on it, and may stand another way.
    Ref<Transform> Model() const { return _player.Model(); }

    bool ComesFrom(MovementStateId id) const;
    /// Where he wants to go, in the world. At most 1 long.
    Vector3 InputDirection() const;
    void SetCapsule(float height, const Vector3& center) const;
    void SetStandingCapsule() const;
    /// Otherwise his head would be in the ceiling, and he could see and shoot through it but not walk.
    bool HasRoomToStand() const;

  private:
    MovementStateMachine& _machine;
    MovementController& _player;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
