#pragma once

#include "tarnwick/settings/SettingsStore.h"

namespace Engine {
class RectTransform;
}

namespace Vornhelm::Tarnwick::Settings {

enum class HudControlType : int32_t {
    InteractableButton = 0,
    WeaponInfoView = 1,
    Joystick = 2,
    AmmoView = 3
};
ENUM_NAMES(HudControlType, InteractableButton, WeaponInfoView, Joystick, AmmoView)

enum class JoystickType : int32_t { Fixed = 0, Floating = 1, FreeTouch = 2 };
ENUM_NAMES(JoystickType, Fixed, Floating, FreeTouch)

enum class AimSightType : int32_t { DefaultDynamic = 0, ClassicStatic = 1, ClassicDynamic = 2, Point = 3 };
ENUM_NAMES(AimSightType, DefaultDynamic, ClassicStatic, ClassicDynamic, Point)

/// A control's place on the screen. Its height follows from its width.
struct ControlPlacement {
    RECORD(ControlPlacement)
    float X = 0, Y = 0;  // relative to the parent, in canvas units
    float Width = 0;
    float Alpha = 0;
    float ParentWidth = 0, ParentHeight = 0;  // when the control was arranged; 0 if unknown
};

struct ButtonPlacement {
    RECORD(ButtonPlacement)
    std::string Name;  // of the button's object
    ControlPlacement Placement;
};

/// The player's own arrangement of the touch controls.
struct ControlsLayout {
    RECORD(ControlsLayout)
    /// The part of the screen's height up to which the joystick's zone reaches. The shooting zone begins
    /// there.
    float ZoneSplit = 0;
    ControlPlacement Joystick;
    ControlPlacement AmmoView;
    ControlPlacement WeaponInfoView;
    std::vector<ButtonPlacement> Buttons;
};

struct ControlsSettings {
    RECORD(ControlsSettings)

    /// The limits of the three factors below.
    static constexpr float MinSensitivity = 0, MaxSensitivity = 3;
    static constexpr const char* DefaultSightColor = "#3b9110";
    struct WidthRange {
        float least, most;  // in canvas units
    };
    /// Returns nullopt for the ammo view, which is as wide as the weapon info view.
    static std::optional<WidthRange> WidthRangeOf(HudControlType control);

    float Sensitivity = 1;
    float ScopeSensitivity = 1;  // while aiming through a sight
    float Acceleration = 1;
    /// Whether a double tap jumps. Otherwise there is a button.
    bool DoubleTapJump = true;
    Settings::JoystickType JoystickType = Settings::JoystickType::FreeTouch;
    bool ShootButtonEnabled = true;
    std::string SightColor = DefaultSightColor;
    AimSightType SightType = AimSightType::DefaultDynamic;
    /// Null until the player has saved a layout.
    std::shared_ptr<ControlsLayout> Layout;
    /// Whether to ignore the layout in a stored record: JSON records have no null.
    bool UsesDefaultLayout = true;
};

class ControlsSettingsStore : public SettingsStore<ControlsSettingsStore, ControlsSettings> {
  public:
    static constexpr const char* Name = "controls";
    explicit ControlsSettingsStore(std::shared_ptr<IJsonStore> storage);

    static void CreateWithLocalStore() { Create(std::make_shared<LocalJsonStore>()); }

    /// Applies a control's position, width and opacity. Does nothing if the placement is null.
    static void ApplyPlacement(const Ref<RectTransform>& rectTransform, const ControlPlacement* placement);
    /// Returns the control's current placement.
    static ControlPlacement CapturePlacement(const RectTransform& rectangle);
    /// Sets the opacity of the whole control. 1 leaves it as it was designed, including its transparent
    /// parts.
    static void SetOpacity(RectTransform& rectangle, float alpha);

    void Apply(ControlsSettings& settings) { settings.UsesDefaultLayout = !settings.Layout; }
    void AfterWrite(ControlsSettings& settings) { DropDefaultLayout(settings); }

  private:
    static void DropDefaultLayout(ControlsSettings& settings) {
        if (settings.UsesDefaultLayout) settings.Layout = nullptr;
    }
};

}  // namespace Vornhelm::Tarnwick::Settings
