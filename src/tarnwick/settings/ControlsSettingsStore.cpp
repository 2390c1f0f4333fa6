#include "tarnwick/settings/ControlsSettingsStore.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/system/Device.h"

namespace Vornhelm::Tarnwick::Settings {

FIELDS(ControlPlacement, X, Y, Width, Alpha)
FIELDS(ButtonPlacement, Name, Placement)
FIELDS(ControlsLayout, ZoneSplit, Joystick, AmmoView, WeaponInfoView, Buttons)
FIELDS(ControlsSettings, Sensitivity, ScopeSensitivity, Acceleration, DoubleTapJump, JoystickType,
       ShootButtonEnabled, SightColor, SightType, Layout, UsesDefaultLayout)

std::optional<ControlsSettings::WidthRange> ControlsSettings::WidthRangeOf(HudControlType control) {
    switch (control) {
        case HudControlType::InteractableButton:
            return WidthRange{100, 400};
        case HudControlType::WeaponInfoView:
            return WidthRange{320, 700};
        case HudControlType::Joystick:
            return WidthRange{200, 500};
        case HudControlType::AmmoView:
            return std::nullopt;
    }
    return std::nullopt;
}

ControlsSettingsStore::ControlsSettingsStore(std::shared_ptr<IJsonStore> storage)
    : SettingsStore(std::move(storage)) {
    DropDefaultLayout(*_settings);
}

/// A control that was arranged on a wider screen would stand beside this one.
static void BringOntoScreen(RectTransform& control) {
    const Screen& screen = Device::Current().screen;
    const Vector2 middle = control.ScreenRect().Center();
    const Vector3 way(std::clamp(middle.x, 0.0f, float(screen.width)) - middle.x,
                      std::clamp(middle.y, 0.0f, float(screen.height)) - middle.y, 0);
    if (way != Vector3::Zero) control.SetPosition(control.Position() + way);
}

void ControlsSettingsStore::ApplyPlacement(const Ref<RectTransform>& rectTransform,
                                           const ControlPlacement* placement) {
    if (!placement) return;
    rectTransform->SetLocalPosition({placement->X, placement->Y, 0});
    SetOpacity(*rectTransform, placement->Alpha);
    const float width = rectTransform->Width();
    if (width > 0) {  // without a shape there is nothing to keep
        rectTransform->SetSize({placement->Width, rectTransform->Height() / width * placement->Width});
    }
    BringOntoScreen(*rectTransform);
}

ControlPlacement ControlsSettingsStore::PlacementOf(const RectTransform& rectangle) {
    const Vector3& place = rectangle.LocalPosition();
    const auto group = rectangle.GetComponent<CanvasGroup>();
    return {place.x, place.y, rectangle.Width(), group ? group->Alpha() : 1};
}

void ControlsSettingsStore::SetOpacity(RectTransform& rectangle, float alpha) {
    auto group = rectangle.GetComponent<CanvasGroup>();
    if (!group) group = rectangle.GetObject()->AddComponent<CanvasGroup>();
    group->SetAlpha(alpha);
}

}  // namespace Vornhelm::Tarnwick::Settings
