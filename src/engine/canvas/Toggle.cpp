#include "engine/canvas/Toggle.h"

#include "engine/scene/Clock.h"

namespace Engine {

FIELDS(Toggle, _isOn, _onGraphic, _knob)

namespace {

constexpr float Duration = 0.12f;  // seconds

void MoveKnob(RectTransform& knob, float part) {
    if (knob.AnchorMin().x == part) return;
    knob.SetAnchors({part, knob.AnchorMin().y}, {part, knob.AnchorMax().y});
    knob.SetPivot({part, knob.Pivot().y});
}

}  // namespace

void Toggle::SetOn(bool isOn) {
    if (isOn == _isOn) return;
    _isOn = isOn;
    Show(Duration);
    _changed.Raise(isOn);
}

void Toggle::Show(float seconds) {
    const Color& tint = Colors().Of(State());
    if (_onGraphic) _onGraphic->FadeTo(_isOn ? tint : tint.WithAlpha(0), seconds);
    if (_knob && seconds == 0) MoveKnob(*_knob, _isOn ? 1 : 0);
}

void Toggle::ShowState(TouchState state, bool instant) {
    Super::ShowState(state, instant);
    Show(instant ? 0 : Duration);
}

void Toggle::EachFrame() {
    if (!_knob) return;
    const float step = Clock::UnscaledFrameTime() / Duration;
    MoveKnob(*_knob, MoveTowards(_knob->AnchorMin().x, _isOn ? 1 : 0, step));
}

void Toggle::OnPointerClick(const PointerEvent& event) {
    if (CanBeUsed()) SetOn(!_isOn);
}

}  // namespace Engine
