#include "tarnwick/controls/FloatingJoystick.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(FloatingJoystick, _base, _stick)

using Settings::JoystickType;

/// Below this fraction of the radius, the thumb is considered at rest.
static constexpr float DeadZone = 0.3f;

static float RadiusOf(const RectTransform& rectangle) {
    return 0.5f * std::min(rectangle.Width(), rectangle.Height());
}
static Vector2 PositionOf(const TouchInfo& touch) {
    const Vector3 position = touch.LocalPosition();
    return {position.x, position.y};
}

void FloatingJoystick::SetJoystickType(JoystickType type) {
    _type = type;
    if (!_homePosition) _homePosition = _base->AnchoredPosition();
    if (CapturedTouch()) return;
    // The last touch may have left the base anywhere.
    _base->SetAnchoredPosition(*_homePosition);
    ShowGraphics(false);
}

void FloatingJoystick::ApplyPlacement(const Settings::ControlPlacement& placement) {
    Settings::ControlsSettingsStore::ApplyPlacement(_base, &placement);
    _homePosition = _base->AnchoredPosition();
}

void FloatingJoystick::ShowGraphics(bool isTouched) {
    _base->GetObject()->SetActive(isTouched || _type == JoystickType::Fixed);
    _stick->GetObject()->SetActive(isTouched);
}

void FloatingJoystick::OnTouchDown(const TouchInfo& touch) {
    _touchArea = touch.Area;
    _baseRadius = RadiusOf(*_base);
    if (_type == JoystickType::Fixed) {
        _base->SetAnchoredPosition(*_homePosition);
        _baseCenter = _touchArea->PointFrom(*_base, _base->LocalRect().Center());
    } else {
        _baseCenter = PositionOf(touch);
    }
    ShowGraphics(true);
    OnTouchMove(touch);
}

void FloatingJoystick::OnTouchMove(const TouchInfo& touch) {
    _touchPoint = PositionOf(touch);
    if (_type == JoystickType::Floating) DragBase();
    Place(_base, _baseCenter);
    Place(_stick, _baseCenter + Value() * _baseRadius);
}

/// The base follows when the thumb leaves it, but its centre stays inside the joystick's zone.
void FloatingJoystick::DragBase() {
    const RectTransform& zone = RectangleOf(*this);
    const Vector2 center = _touchArea->PointFrom(zone, zone.LocalRect().Center());
    const float radius = RadiusOf(zone);
    if (Vector2::Distance(center, _touchPoint) >= radius + _baseRadius) {
        _baseCenter = center + (_touchPoint - center).ClampLength(radius);
        return;
    }
    _baseCenter = _touchPoint + (_baseCenter - _touchPoint).ClampLength(_baseRadius);
    _baseCenter = center + (_baseCenter - center).ClampLength(radius);
}

void FloatingJoystick::Place(const Ref<RectTransform>& graphic, Vector2 position) {
    const Vector2 place = graphic->Parent()->AsRectangle()->PointFrom(*_touchArea, position);
    // The pivot may not be in the middle.
    const Vector2 center = graphic->LocalRect().Center();
    graphic->SetLocalPosition({place.x - center.x, place.y - center.y, 0});
}

void FloatingJoystick::OnTouchUp(const TouchInfo& touch) {
    _baseCenter = _touchPoint = {};
    ShowGraphics(false);
}

Vector2 FloatingJoystick::Value() const {
    if (_baseRadius <= 0.00001f) return {};
    const Vector2 value = ((_touchPoint - _baseCenter) / _baseRadius).ClampLength(1);
    return value.Length() < DeadZone ? Vector2() : value;
}

}  // namespace Vornhelm::Tarnwick::Controls
