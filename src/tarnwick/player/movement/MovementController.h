#pragma once

#include "tarnwick/player/Controller.h"
#include "tarnwick/player/WeaponChangeListener.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/movement/MovementTuning.h"

namespace Engine {
class CharacterCapsule;
}
namespace Vornhelm::Tarnwick::Player::Animation {
class BodyAnimationController;
}

namespace Vornhelm::Tarnwick::Player::Movement {

class Trigger;

/// Moves a player: the own one by his input, others to where their snapshots say. The player's
/// MovementEventsListeners hear of jumps and landings.
class MovementController : public Controller, public WeaponChangeListener {
    REFLECTED(MovementController, Controller)

  public:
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
    /// How fast he is depends on what he holds.
    void OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) override;

    // --- What others ask ---

    /// Metres per second.
    Vector3 GetVelocity() const;
    /// Its length along the ground; 0 before the first step.
    float HorizontalSpeed() const;
    MovementStateId GetCurrentState() const;
    /// Of his object, which turns with his aim. The model on it may stand another way.
    Ref<Transform> GetBodyTransform() const { return GetTransform(); }

    // --- For his movement's states ---

    /// Of the step that runs.
    const MovementInput& GetInput() const;
    float GetDeltaTime() const;
    float GetTime() const;
    const MovementTuning& Tuning() const { return _tuning; }
    /// Of the model that stands for him now.
    Ref<Transform> Model() const;
    Ref<CharacterCapsule> GetCharacterController() const;
    Ref<Trigger> GetTrigger() const;
    Ref<Animation::BodyAnimationController> GetBodyAnimationController() const;
    /// These tell the listeners, and everybody else with the next snapshot.
    void ReportCrouched();
    void ReportJumped();
    void ReportLanded(float fallTime);
    void ReportStoodUp();

  private:
    MovementTuning _tuning;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
