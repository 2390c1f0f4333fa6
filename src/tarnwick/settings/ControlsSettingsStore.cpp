#include "tarnwick/settings/ControlsSettingsStore.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/system/Device.h"

namespace Vornhelm::Tarnwick::Settings {

FIELDS(ControlPlacement, X, Y, Width, Alpha, ParentWidth, ParentHeight)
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

/// Adapts a position to a screen of a different width. Controls within a thumb's reach keep their distance
/// from their side of the screen, and those in between move closer together or further apart. On a screen of
/// the original width, everything is back in its place.
static float FindX(const RectTransform& control, const ControlPlacement& placement) {
    const float then = placement.ParentWidth / 2, now = control.Parent()->AsRectangle()->Width() / 2;
    if (then <= 0 || now <= 0 || then == now) return placement.X;
    const float reach = 0.6f * std::min(then, now);
    float fromSide = then - std::abs(placement.X);
    if (fromSide > reach) fromSide = reach + (fromSide - reach) * (now - reach) / (then - reach);
    return std::copysign(now - fromSide, placement.X);
}

/// Adapts a position to a different height, as in a window that fills half of a desktop's screen: the control
/// keeps its distance from the lower edge.
static float FindY(const RectTransform& control, const ControlPlacement& placement) {
    const float then = placement.ParentHeight, now = control.Parent()->AsRectangle()->Height();
    return then > 0 ? placement.Y + (then - now) / 2 : placement.Y;
}

/// Moves a control back onto the screen if its middle is still outside.
static void BringOntoScreen(RectTransform& control) {
    const Screen& screen = Device::Current().screen;
    const Vector2 middle = control.ScreenRect().Center();
    const Vector3 offset(std::clamp(middle.x, 0.0f, float(screen.width)) - middle.x,
                         std::clamp(middle.y, 0.0f, float(screen.height)) - middle.y, 0);
    if (offset != Vector3::Zero) control.SetPosition(control.Position() + offset);
}

void ControlsSettingsStore::ApplyPlacement(const Ref<RectTransform>& rectTransform,
                                           const ControlPlacement* placement) {
    if (!placement) return;
    rectTransform->SetLocalPosition(
        {FindX(*rectTransform, *placement), FindY(*rectTransform, *placement), 0});
    SetOpacity(*rectTransform, placement->Alpha);
    const float width = rectTransform->Width();
    if (width > 0) {  // without a size, there are no proportions to keep
        rectTransform->SetSize({placement->Width, rectTransform->Height() / width * placement->Width});
    }
    BringOntoScreen(*rectTransform);
}

ControlPlacement ControlsSettingsStore::CapturePlacement(const RectTransform& rectangle) {
    const Vector3& place = rectangle.LocalPosition();
    const auto group = rectangle.GetComponent<CanvasGroup>();
    const Vector2 parent = rectangle.Parent()->AsRectangle()->Size();
    return {place.x, place.y, rectangle.Width(), group ? group->Alpha() : 1, parent.x, parent.y};
}

void ControlsSettingsStore::SetOpacity(RectTransform& rectangle, float alpha) {
    auto group = rectangle.GetComponent<CanvasGroup>();
    if (!group) group = rectangle.GetObject()->AddComponent<CanvasGroup>();
    group->SetAlpha(alpha);
}

}  // namespace Vornhelm::Tarnwick::Settings
