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

/// Moves a player: the own one by his input, others to where their snapshots say. The player's
/// MovementEventsListeners hear of jumps and landings.
class MovementController : public Controller, public WeaponChangeListener {
    REFLECTED(MovementController, Controller)

  public:
    MovementController();
    ~MovementController() override;

    // --- Set-up ---

    void OnReset() override;
    void OnBipedMapChanged(const Ref<Player::BipedMap>& map) override;
    /// A new life begins where his object stands, upright and at rest.
    void SetTeam(Game::Team team) override;
    void PostInitialize() override;

    // --- Each frame ---

    /// One step of the own player; `time` is the player's clock at its end.
    void ApplyInput(const MovementInput& input, float deltaTime, float time);
    /// The same record each time. The events since the last call go with it.
    std::shared_ptr<MovementSnapshot> CreateSnapshot();
    void SetSnapshot(const std::shared_ptr<MovementSnapshot>& snapshot);
    /// What another player did, which is shown when its time has come. The same list counts once.
    void AddEvents(const std::shared_ptr<const MovementEvents>& events);
    /// How fast he is depends on what he holds.
    void OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) override;

    // --- What others ask ---

    /// Metres per second.
    Vector3 GetVelocity() const { return _math.Velocity(); }
    /// Its length along the ground; 0 before the first step of a life.
    float HorizontalSpeed() const;
    MovementStateId GetCurrentState() const;
    /// Of his object, which turns with his aim. The model on it may stand another way.
    Ref<Transform> GetBodyTransform() const { return GetTransform(); }

    // --- For his movement's states ---

    /// Of the step that runs.
    const MovementInput& GetInput() const { return _input; }
    float GetDeltaTime() const { return _deltaTime; }
    float GetTime() const { return _time; }
    const MovementTuning& Tuning() const { return _tuning; }
    MovementMath& Math() { return _math; }
    const MovementMath& Math() const { return _math; }
    /// Of the model that stands for him now.
    Ref<Transform> Model() const { return _model; }
    const Ref<CharacterCapsule>& GetCharacterController() const { return _capsule; }
    const Ref<Trigger>& GetTrigger() const { return _trigger; }
    const Ref<Animation::BodyAnimationController>& GetBodyAnimationController() const {
        return _bodyAnimation;
    }
    /// These tell the listeners, and everybody else with the next snapshot.
    void ReportCrouched() { Report(MovementEventKind::Crouched); }
    void ReportJumped() { Report(MovementEventKind::Jumped); }
    void ReportLanded(float fallTime) { Report(MovementEventKind::Landed, fallTime); }
    void ReportStoodUp() { Report(MovementEventKind::StoodUp); }

  private:
    void MakeTrigger();
    void Report(MovementEventKind kind, float fallTime = 0);
    void Tell(MovementEventKind kind, float fallTime) const;
    /// What happened after one time and until another, at most half a second of it.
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
    MovementEvents _recorded;  // of the own player, since his last snapshot

    // --- Another player ---

    float _lastSnapshotTime = 0;
    std::shared_ptr<const MovementEvents> _lastEvents;
    MovementEvents _pending;  // not replayed yet
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
