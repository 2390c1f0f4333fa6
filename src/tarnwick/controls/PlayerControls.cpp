#include "tarnwick/controls/PlayerControls.h"

#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
#include "engine/system/Device.h"
#include "tarnwick/controls/KeyboardControl.h"
#include "tarnwick/controls/RandomInputsSimulator.h"
#include "tarnwick/controls/TouchController.h"
#include "tarnwick/controls/hud/HUDView.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/ScenePrefab.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/weapons/InputRestrictor.h"
#include "tarnwick/weapons/KitController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/gun/GunController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(PlayerControls, _sourceType)

using Settings::ControlsSettingsStore;

// --- Set-up ---

Routine PlayerControls::RunTransformRoutine(Ref<Transform> parent) {
    if (_instance) throw InvalidOperationError("the player already has controls");
    co_yield ScenePrefab::Instance()->LoadRoutine<PlayerControls>(SectionNames::Controls);
    const auto controls = ScenePrefab::Instance()->TakeComponent<PlayerControls>(parent, true);
    _instance = controls;
    controls->ApplySettings(ControlsSettingsStore::Instance().Settings());
    ControlsSettingsStore::Instance().AddChangedListener({controls.Get(), &PlayerControls::ApplySettings});
    controls->SetPlayer(nullptr);  // invisible until there is a player
}

void PlayerControls::WhenCreated() {
    // On a desktop with a touch screen, players who came here by touch see the touch controls at once.
    if (Device::Current().IsMobile() || Input::WasTouchedLast()) _sourceType = InputSourceType::TouchScreen;
    _keyboard = GetObject()->AddComponent<KeyboardControl>();
    _touches = ComponentExtensions::GetRequiredComponent<TouchController>(GetObject());
    _touches->Initialize();
    _hudView = ComponentExtensions::GetRequiredComponent<HUDView>(GetObject());
    _hudView->Initialize(_touches);
    ApplySettings(std::make_shared<Settings::ControlsSettings>());
    SetSourceType(_sourceType);
}

void PlayerControls::WhenDisabled() {
    Input::SetMouseCaptured(false);
}

void PlayerControls::WhenDestroyed() {
    if (_instance != Ref<PlayerControls>(this)) return;
    ControlsSettingsStore::Instance().RemoveChangedListener({this, &PlayerControls::ApplySettings});
    _instance = nullptr;
}

void PlayerControls::SetSourceType(InputSourceType type) {
    if (type == InputSourceType::InputSimulator) {
        _simulator = ComponentExtensions::GetRequiredComponent<RandomInputsSimulator>(GetObject());
    }
    _sourceType = type;
    _touches->ResetTouches();  // otherwise, joystick and wheel would stay open after a switch to the keyboard
    _touches->SetControlsVisible(type == InputSourceType::TouchScreen && CanPlay());
}

void PlayerControls::ApplySettings(std::shared_ptr<Settings::ControlsSettings> settings) {
    if (!settings) throw ArgumentNullError("controls need settings");
    _settings = std::move(settings);
    _arrangedSize = RectangleOf(*this).Size();
    _touches->ApplySettings(*_settings);
    _hudView->ApplyControlsSettings(*_settings);
}

void PlayerControls::SetPlayer(const Ref<Player::PlayerController>& player) {
    _player = player;
    _hudView->SetPlayer(player);
    if (!player) _touches->StandUp();
    _touches->SetJoystickVisible(CanPlay());
    _touches->SetControlsVisible(_sourceType == InputSourceType::TouchScreen && CanPlay());
}

// --- Input frames ---

Player::PlayerInputSnapshot PlayerControls::TouchInput() const {
    return _touches->Input();
}
Player::PlayerInputSnapshot PlayerControls::KeyboardInput() const {
    return _keyboard->ReadInput();
}

Player::PlayerInputSnapshot PlayerControls::ReadSource() {
    switch (_sourceType) {
        case InputSourceType::Keyboard:
            return _keyboard->ReadInput();
        case InputSourceType::TouchScreen:
            _touches->BuildInput();
            return _touches->Input();
        case InputSourceType::InputSimulator:
            return _simulator->ReadInput();
    }
    throw OutOfRangeError(Format("there is no input source {0}", int(_sourceType)));
}

bool PlayerControls::IsInputLocked() const {
    return !_inputLocks.IsEmpty() || UI::Dialogs::IsAnyShown();
}

Player::PlayerInputSnapshot PlayerControls::ReadInput() {
    if (IsInputLocked()) {
        _touches->ResetTouches();
        return {};
    }
    Player::PlayerInputSnapshot input = ReadSource();
    ApplyLocks(input);
    return input;
}

void PlayerControls::ApplyLocks(Player::PlayerInputSnapshot& input) const {
    const InputRestrictor *weapon = nullptr, *kit = nullptr;
    if (const auto weaponry = _player ? _player->WeaponryController() : nullptr) {
        weapon = dynamic_cast<const InputRestrictor*>(weaponry->CurrentWeapon().Get());
        kit = dynamic_cast<const InputRestrictor*>(weaponry->Kit().Get());
    }
    const auto isBlocked = [&](const OrderedSet<LockOwner>& locks, bool (InputRestrictor::*blocks)() const) {
        return !locks.IsEmpty() || (weapon && (weapon->*blocks)()) || (kit && (kit->*blocks)());
    };
    if (isBlocked(_movementLocks, &InputRestrictor::BlocksMovement)) {
        input.Jump = false;
        input.MoveX = input.MoveY = 0;
    }
    if (isBlocked(_fireLocks, &InputRestrictor::BlocksFire)) input.Fire = false;
    if (isBlocked(_actionLocks, &InputRestrictor::BlocksActions)) input.Drop = false;
}

/// On a desktop, players may switch between touch and keyboard at any time: the one used last counts.
void PlayerControls::ChooseSource() {
    if (_sourceType == InputSourceType::InputSimulator || Device::Current().IsMobile()) return;
    if (!Input::Touches().empty()) {
        if (_sourceType != InputSourceType::TouchScreen) SetSourceType(InputSourceType::TouchScreen);
    } else if (_sourceType != InputSourceType::Keyboard && KeyboardControl::WasUsed()) {
        SetSourceType(InputSourceType::Keyboard);
    }
}

void PlayerControls::ScaleLook(Player::PlayerInputSnapshot& input) {
    const auto& weapon = _player->WeaponryController()->CurrentWeapon();
    if (!weapon) return;
    float factor = _settings->Sensitivity;
    bool hasSight = false;
    if (const auto gun = weapon.As<Inventory::Gun::GunController>()) {
        hasSight = gun->GunParameters().GetSightType() != Inventory::Gun::SightType::Default;
        if (hasSight && gun->State() == Inventory::Gun::GunAimState::Aiming) {
            factor = gun->GunParameters().ScopeAimSensitivityMult() * _settings->ScopeSensitivity;
        }
    }
    input.Look = input.Look * factor;
    if (_sourceType == InputSourceType::TouchScreen) _touches->SetAimButtonAvailable(hasSight);
}

/// Players control only their own character, not one that they watch. Nor does the master client control the
/// characters of inactive players, although they belong to it.
bool PlayerControls::CanPlay() const {
    return _player && _player->IsLocal();
}

void PlayerControls::EachFrame() {
    const bool isResized = RectangleOf(*this).Size() != _arrangedSize;
    if (isResized && _settings->Layout) ApplySettings(_settings);
    Input::SetMouseCaptured(CanPlay() && _sourceType == InputSourceType::Keyboard && !IsInputLocked());
    if (!CanPlay()) return;
    ChooseSource();
    Player::PlayerInputSnapshot input = ReadInput();
    ScaleLook(input);
    if (_inputHandler) _inputHandler(input);
    _player->ApplyInput(input, Clock::FrameTime());
}

}  // namespace Vornhelm::Tarnwick::Controls
