#pragma once

#include "tarnwick/player/Controller.h"
#include "tarnwick/player/WeaponChangeListener.h"
#include "tarnwick/player/movement/MovementMath.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/movement/MovementTuning.h"

namespace Engine {
class CharacterCapsule;
}
namespace Vornhelm::Tarnwick::Player::Animation {
class BodyAnimationController;
}
namespace Vornhelm::Tarnwick::Player::Occlusion {
class PlayerOcclusionController;
}

namespace Vornhelm::Tarnwick::Player::Movement {

class MovementEventsListener;
class MovementStateMachine;
class Trigger;

/// Moves a player: the local one by input, others to where their snapshots place them. Notifies the player's
/// MovementEventsListeners of jumps, landings and crouching.
class MovementController : public Controller, public WeaponChangeListener {
    REFLECTED(MovementController, Controller)

  public:
    MovementController();
    ~MovementController() override;

    // --- Set-up ---

    void OnReset() override;
    void OnBipedMapChanged(const Ref<Player::BipedMap>& map) override;
    /// Starts a new life at the object's position, upright and at rest.
    void SetTeam(Game::Team team) override;
    void PostInitialize() override;

    // --- During a life ---

    /// Simulates one step of the local player. `time` is the player's clock at the end of the step.
    void ApplyInput(const MovementInput& input, float deltaTime, float time);
    /// Returns the same record each time, with the events since the last call.
    std::shared_ptr<MovementSnapshot> CreateSnapshot();
    void SetSnapshot(const std::shared_ptr<MovementSnapshot>& snapshot);
    /// Adds another player's events, which are replayed when their time has come. Adding the last list again
    /// has no effect.
    void AddEvents(const std::shared_ptr<const MovementEvents>& events);
    /// Sets how much the weapon slows the player down.
    void OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) override;

    // --- Queries ---

    /// Metres per second.
    Vector3 GetVelocity() const { return _math.Velocity(); }
    /// The speed along the ground; 0 before the first step of a life.
    float HorizontalSpeed() const;
    MovementStateId GetCurrentState() const;
    /// The player's object, which turns with the aim. The model on it may face another way.
    Ref<Transform> GetBodyTransform() const { return GetTransform(); }

    // --- For the movement's states ---

    /// The input of the current step.
    const MovementInput& GetInput() const { return _input; }
    float GetDeltaTime() const { return _deltaTime; }
    float GetTime() const { return _time; }
    const MovementTuning& Tuning() const { return _tuning; }
    MovementMath& Math() { return _math; }
    const MovementMath& Math() const { return _math; }
    /// The model that currently represents the player.
    Ref<Transform> Model() const { return _model; }
    const Ref<CharacterCapsule>& GetCharacterController() const { return _capsule; }
    const Ref<Trigger>& GetTrigger() const { return _trigger; }
    const Ref<Animation::BodyAnimationController>& GetBodyAnimationController() const {
        return _bodyAnimation;
    }
    /// These notify the listeners, and the other clients with the next snapshot.
    void ReportCrouched() { Report(MovementEventKind::Crouched); }
    void ReportJumped() { Report(MovementEventKind::Jumped); }
    void ReportLanded(float fallTime) { Report(MovementEventKind::Landed, fallTime); }
    void ReportStoodUp() { Report(MovementEventKind::StoodUp); }

  private:
    void MakeTrigger();
    void Report(MovementEventKind kind, float fallTime = 0);
    void NotifyListeners(MovementEventKind kind, float fallTime) const;
    /// Notifies the listeners of the events after `after` and up to `until`, but only of the last half
    /// second.
    void Replay(float after, float until);

    MovementTuning _tuning;

    Ref<Occlusion::PlayerOcclusionController> _occlusion;
    Ref<Animation::BodyAnimationController> _bodyAnimation;
    Ref<CharacterCapsule> _capsule;
    Ref<Trigger> _trigger;
    Ref<Transform> _model;
    std::vector<Ref<MovementEventsListener>> _listeners;

    MovementInput _input;
    float _deltaTime = 1;
    float _time = 0;
    MovementMath _math;
    std::unique_ptr<MovementStateMachine> _states;

    const std::shared_ptr<MovementSnapshot> _snapshot = std::make_shared<MovementSnapshot>();
    MovementEvents _recordedEvents;  // of the local player, since the last snapshot

    // --- Other players ---

    float _lastSnapshotTime = 0;
    std::shared_ptr<const MovementEvents> _lastEvents;
    MovementEvents _pendingEvents;  // not replayed yet
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
