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

/// The player's controls. In each frame, they read the input, remove what is locked, and pass the rest to the
/// player's character. Matches use those in the scene Controls.
class PlayerControls : public Component {
    REFLECTED(PlayerControls, Component)

  public:
    // --- Set-up ---

    /// Null until the routine below has ended, and after the match.
    static Ref<PlayerControls> Instance() { return _instance; }
    /// Creates the instance below `parent`, with the player's settings: `co_yield PlayerControls::
    /// RunTransformRoutine(canvas->GetTransform())`. Throws InvalidOperationError if there already is one.
    static Routine RunTransformRoutine(Ref<Transform> parent);

    InputSourceType SourceType() const { return _sourceType; }
    /// Throws MissingComponentError for the simulator if its component is missing.
    void SetSourceType(InputSourceType type);
    /// Keeps `settings`. Later changes to the sensitivities in them take effect at once, all others only with
    /// another call.
    void ApplySettings(std::shared_ptr<Settings::ControlsSettings> settings);
    const Ref<HUDView>& HudView() const { return _hudView; }
    void SetHudView(const Ref<HUDView>& view) { _hudView = view; }

    // --- The character ---

    /// The character that the player controls or watches. Only the player's own one gets input. Null if there
    /// is none.
    const Ref<Player::PlayerController>& GetPlayer() const { return _player; }
    void SetPlayer(const Ref<Player::PlayerController>& player);
    /// Receives the input just before the character does, and may change it.
    using InputAction = Action<Player::PlayerInputSnapshot&>;
    const InputAction& InputHandler() const { return _inputHandler; }
    void SetInputHandler(InputAction handler) { _inputHandler = std::move(handler); }

    // --- Locks. Each lasts until all owners have released it. An owner is the address of any object; locking
    //     twice has the same effect as locking once. ---

    using LockOwner = const void*;
    void LockMovement(LockOwner owner) { _movementLocks.Add(owner); }  // walking and jumping, not looking
    void UnlockMovement(LockOwner owner) { _movementLocks.Remove(owner); }
    void LockFire(LockOwner owner) { _fireLocks.Add(owner); }
    void UnlockFire(LockOwner owner) { _fireLocks.Remove(owner); }
    void LockActions(LockOwner owner) { _actionLocks.Add(owner); }  // dropping the weapon
    void UnlockActions(LockOwner owner) { _actionLocks.Remove(owner); }
    void LockInput(LockOwner owner) { _inputLocks.Add(owner); }  // everything: a screen covers the match
    void UnlockInput(LockOwner owner) { _inputLocks.Remove(owner); }
    /// Also true while a dialog is shown.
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

    /// Returns this frame's input from the current source, without what is locked. Call this once per frame:
    /// the touch controls take each call for a new frame.
    Player::PlayerInputSnapshot ReadInput();
    /// The last input of the touch controls.
    Player::PlayerInputSnapshot TouchInput() const;
    /// The keyboard's current input, whatever the source is.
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
    Vector2 _arrangedSize;  // the size for which the controls are arranged
    Ref<Player::PlayerController> _player;
    Ref<HUDView> _hudView;
    InputAction _inputHandler;
    OrderedSet<LockOwner> _movementLocks, _fireLocks, _actionLocks, _inputLocks;
};

}  // namespace Vornhelm::Tarnwick::Controls
