#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
struct PlayerInputSnapshot;
}  // namespace Vornhelm::Tarnwick::Player
namespace Vornhelm::Tarnwick::Settings {
struct ControlsSettings;
}

namespace Vornhelm::Tarnwick::Controls {

class HUDView;
class KeyboardControl;
class RandomInputsSimulator;
class TouchController;

enum class InputSourceType : int32_t { Keyboard = 0, TouchScreen = 1, InputSimulator = 2 };
ENUM_NAMES(InputSourceType, Keyboard, TouchScreen, InputSimulator)

/// Through which the player plays: each frame it reads one frame of input, leaves out what is locked, and
/// gives the rest to his character. The scene Controls has the one that a match uses.
class PlayerControls : public Component {
    REFLECTED(PlayerControls, Component)

  public:
    // --- Set-up ---

    /// Empty until the routine below has ended, and after the match.
    static Ref<PlayerControls> Instance() { return _instance; }
    /// Makes the instance below that parent, with the player's settings: `co_yield PlayerControls::
    /// RunTransformRoutine(canvas->GetTransform())`. InvalidOperationError when there is one.
    static Routine RunTransformRoutine(Ref<Transform> parent);

    InputSourceType SourceType() const { return _sourceType; }
    /// MissingComponentError for the simulator when its component is not there.
    void SetSourceType(InputSourceType type);
    /// The record stays in use: what changes in it holds from the next frame on.
    void ApplySettings(std::shared_ptr<Settings::ControlsSettings> settings);
    const Ref<HUDView>& HudView() const { return _hudView; }
    void SetHudView(const Ref<HUDView>& view) { _hudView = view; }

    // --- Whose character it is ---

    /// The one that is played, or watched by a dead player: only his own one gets input. Empty without one.
    const Ref<Player::PlayerController>& GetPlayer() const { return _player; }
    void SetPlayer(const Ref<Player::PlayerController>& player);
    /// Sees all that is given to the character, just before he gets it, and may change it.
    using InputAction = Action<Player::PlayerInputSnapshot&>;
    const InputAction& InputHandler() const { return _inputHandler; }
    void SetInputHandler(InputAction handler) { _inputHandler = std::move(handler); }

    // --- Locks. Each holds until all owners have released it; an owner is the address of any object, and
    //     locking twice is the same as once. ---

    using LockOwner = const void*;
    void LockMovement(LockOwner owner) { _movementLocks.Add(owner); }  // walking and jumping, not looking
    void UnlockMovement(LockOwner owner) { _movementLocks.Remove(owner); }
    void LockFire(LockOwner owner) { _fireLocks.Add(owner); }
    void UnlockFire(LockOwner owner) { _fireLocks.Remove(owner); }
    void LockActions(LockOwner owner) { _actionLocks.Add(owner); }  // dropping the weapon
    void UnlockActions(LockOwner owner) { _actionLocks.Remove(owner); }
    void LockInput(LockOwner owner) { _inputLocks.Add(owner); }  // everything: a screen lies over the match
    void UnlockInput(LockOwner owner) { _inputLocks.Remove(owner); }
    /// Also by any dialog.
    bool IsInputLocked() const;

    void LockMovementAndFire(LockOwner owner) {
        LockMovement(owner);
        LockFire(owner);
    }
    void UnlockMovementAndFire(LockOwner owner) {
        UnlockMovement(owner);
        UnlockFire(owner);
    }

    // --- Input frames ---

    /// This frame's, from the present source and without what is locked. Once a frame: the touch controls
    /// count each call as one.
    Player::PlayerInputSnapshot ReadInput();
    /// The last one of the touch controls.
    Player::PlayerInputSnapshot TouchInput() const;
    /// What the keys say now, whatever the source is.
    Player::PlayerInputSnapshot KeyboardInput() const;

  protected:
    void WhenCreated() override;
    void EachFrame() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

  private:
    Player::PlayerInputSnapshot ReadSource();
    void ChooseSource();
    void ApplyLocks(Player::PlayerInputSnapshot& input) const;
    void ScaleLook(Player::PlayerInputSnapshot& input);
    bool CanPlay() const;

    static inline Ref<PlayerControls> _instance;

    InputSourceType _sourceType = InputSourceType::TouchScreen;
    Ref<KeyboardControl> _keyboard;
    Ref<TouchController> _touches;
    Ref<RandomInputsSimulator> _simulator;
    std::shared_ptr<Settings::ControlsSettings> _settings;
    Vector2 _arrangedSize;  // for which the controls have their places
    Ref<Player::PlayerController> _player;
    Ref<HUDView> _hudView;
    InputAction _inputHandler;
    OrderedSet<LockOwner> _movementLocks, _fireLocks, _actionLocks, _inputLocks;
};

}  // namespace Vornhelm::Tarnwick::Controls
