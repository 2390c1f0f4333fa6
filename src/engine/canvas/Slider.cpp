#include "engine/canvas/Slider.h"

#include <cmath>

namespace Engine {

FIELDS(Slider, _least, _most, _value, _wholeNumbers, _handle, _fill)

void Slider::WhenCreated() {
    Super::WhenCreated();
    Show();
}

void Slider::SetValue(float value) {
    if (std::isnan(value)) return;
    if (_wholeNumbers) value = std::round(value);
    value = Clamp(value, _least, _most);
    if (value == _value) return;
    _value = value;
    Show();
    _changed.Raise(value);
}

void Slider::SetRange(float least, float most) {
    _least = least;
    _most = most;
    SetValue(_value);
    Show();
}
void Slider::SetWholeNumbers(bool wholeNumbers) {
    _wholeNumbers = wholeNumbers;
    SetValue(_value);
}

void Slider::Show() {
    const float part = _most > _least ? Clamp01((_value - _least) / (_most - _least)) : 0;
    if (_handle) _handle->SetAnchors({part, _handle->AnchorMin().y}, {part, _handle->AnchorMax().y});
    if (_fill) _fill->SetAnchors({0, _fill->AnchorMin().y}, {part, _fill->AnchorMax().y});
}

float Slider::ValueAt(Vector2 screenPoint) const {
    const Ref<Transform> track = _handle ? _handle->Parent() : GetTransform();
    const RectTransform& rectangle = *track->AsRectangle();
    const auto point = rectangle.ProjectToLocal(screenPoint);
    if (!point || rectangle.Width() <= 0) return _value;
    return _least + (point->x - rectangle.LocalRect().x) / rectangle.Width() * (_most - _least);
}

void Slider::OnPointerClick(const PointerEvent& event) {
    if (CanBeUsed()) SetValue(ValueAt(event.position));
}

bool Slider::WantsDrag(Vector2 direction) const {
    return std::abs(direction.x) >= std::abs(direction.y);
}
void Slider::OnDragBegin(const PointerEvent& event) {
    // Grabbing the handle beside its middle must not move it.
    _grip = _handle && _handle->Contains(event.pressPosition) ? ValueAt(event.pressPosition) - _value : 0;
}
void Slider::OnDrag(const PointerEvent& event) {
    if (CanBeUsed()) SetValue(ValueAt(event.position) - _grip);
}

}  // namespace Engine
