#include "engine/canvas/Touchable.h"

#include "engine/canvas/CanvasGroup.h"

namespace Engine {

FIELDS(StateColors, normal, highlighted, pressed, disabled, multiplier, fadeDuration)
FIELDS(Touchable, _isInteractable, _targetGraphic, _companions, _colors, _transition)

const Color& StateColors::Of(TouchState state) const {
    switch (state) {
        case TouchState::Normal:
            return normal;
        case TouchState::Highlighted:
            return highlighted;
        case TouchState::Pressed:
            return pressed;
        case TouchState::Disabled:
            return disabled;
    }
    return Color::Black;
}

void Touchable::WhenCreated() {
    RectangleOf(*this);  // throws if there is none
    if (!_targetGraphic) _targetGraphic = GetComponent<Graphic>();
}
void Touchable::WhenEnabled() {
    _state = FindState();
    ShowState(_state, true);
}
void Touchable::WhenDisabled() {
    _isOver = _isPressed = false;
}

void Touchable::SetInteractable(bool isInteractable) {
    _isInteractable = isInteractable;
    Refresh();
}
bool Touchable::CanBeUsed() const {
    return _isInteractable && CanvasGroup::AllowInteraction(*GetObject());
}

void Touchable::SetTargetGraphic(const Ref<Graphic>& graphic) {
    _targetGraphic = graphic;
    ShowState(_state, true);
}
void Touchable::SetColors(const StateColors& colors) {
    _colors = colors;
    ShowState(_state, true);
}

void Touchable::SetPointer(bool isOver, bool isPressed) {
    if (isOver == _isOver && isPressed == _isPressed) return;
    _isOver = isOver;
    _isPressed = isPressed;
    Refresh();
}

TouchState Touchable::FindState() const {
    if (!CanBeUsed()) return TouchState::Disabled;
    if (!_isOver) return TouchState::Normal;
    return _isPressed ? TouchState::Pressed : TouchState::Highlighted;
}

void Touchable::Refresh() {
    const TouchState state = FindState();
    if (state == _state) return;
    _state = state;
    ShowState(state, false);
}

void Touchable::RefreshBelow(const SceneObject& object) {
    for (const Ref<Touchable>& widget : object.FindAllInDescendants<Touchable>(true)) widget->Refresh();
}

void Touchable::ShowState(TouchState state, bool instant) {
    if (_transition != TouchTransition::ColorTint) return;
    const auto fade = [&](const Ref<Graphic>& graphic, const Color& color) {
        const float times = _colors.multiplier;
        if (graphic) {
            graphic->FadeTo({color.r * times, color.g * times, color.b * times, color.a * times},
                            instant ? 0 : _colors.fadeDuration);
        }
    };
    fade(_targetGraphic, _colors.Of(state));
    const Color& companions = state == TouchState::Disabled ? _colors.disabled : _colors.normal;
    for (const Ref<Graphic>& graphic : _companions) fade(graphic, companions);
}

}  // namespace Engine
