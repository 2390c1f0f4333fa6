#include "tarnwick/controls/layout/ControlsCustomization.h"

#include "engine/canvas/Graphic.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ControlsCustomization)
FIELDS(ControlsCustomizationField, _slider, _isAbove, _offset)
FIELDS(ZoneEditorControl)
FIELDS(ZoneEditor, _zoneEditorControl, _horizontalLine, _minValue, _maxValue)

// --- A control ---

void ControlsCustomization::WhenCreated() {
    for (const Ref<Graphic>& graphic : GetObject()->FindAllInDescendants<Graphic>()) {
        graphic->SetTakesPointer(true);
    }
}

void ControlsCustomization::OnDragBegin(const PointerEvent& event) {
    _dragOffset = Middle() - event.pressPosition;
    OnDrag(event);
}

void ControlsCustomization::OnDrag(const PointerEvent& event) {
    MoveTo(event.position + _dragOffset);
    Moved(this);
}

void ControlsCustomization::MoveTo(Vector2 place) {
    const Vector2 offset = Clamp(*this, place) - Middle();
    GetTransform()->SetPosition(GetTransform()->Position() + Vector3(offset.x, offset.y, 0));
}

// --- Its sliders ---

void ControlsCustomizationField::WhenCreated() {
    _slider->Changed().Add({this, [this](float value) { Field::SetValue(value); }});
    View::Hide();
}

void ControlsCustomizationField::SetValue(const float& value) {
    _slider->SetValue(value);
}

void ControlsCustomizationField::ShowFor(const Ref<RectTransform>& target) {
    if (!target) throw ArgumentNullError("there is no control to change");
    _target = target;
    Show();
    UpdatePosition();
}

void ControlsCustomizationField::Hide() {
    _target = nullptr;
    SetValueChangedHandler(nullptr);
    View::Hide();
}

void ControlsCustomizationField::UpdatePosition() {
    if (!_target) return;
    RectTransform& own = RectangleOf(*this);
    const RectTransform& screen = *own.Parent()->AsRectangle();
    const Rect area = screen.LocalRect();
    const Vector2 middle = screen.PointFrom(*_target, _target->LocalRect().Center());
    const Vector2 half = 0.5f * own.Size();
    const float side = _isAbove ? 1 : -1;
    const float step = _offset + own.Height();
    const float nearest = 0.5f * _target->Height() + step - half.y;
    float y = middle.y + side * nearest;
    if (y - half.y < area.Min().y || y + half.y > area.Max().y) y = middle.y - side * (nearest + step);
    const float x = std::clamp(middle.x, area.Min().x + half.x, area.Max().x - half.x);
    own.SetLocalPosition({x, y, 0});
}

// --- The line between the zones ---

void ZoneEditor::WhenCreated() {
    _zoneEditorControl->Dragged = {this, [this](float y) {
                                       const Rect area = RectangleOf(*this).ScreenRect();
                                       SetValue((y - area.Min().y) / area.Size().y);
                                   }};
}

void ZoneEditor::SetValue(const float& value) {
    if (!(value >= _minValue && value <= _maxValue)) return;
    for (RectTransform* const part : {_horizontalLine.Get(), &RectangleOf(*_zoneEditorControl)}) {
        part->SetAnchors({part->AnchorMin().x, value}, {part->AnchorMax().x, value});
    }
    Field::SetValue(value);
}

}  // namespace Vornhelm::Tarnwick::Controls
