#include "engine/canvas/Pointers.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/CanvasSystem.h"
#include "engine/canvas/ScrollArea.h"
#include "engine/canvas/TextInput.h"
#include "engine/canvas/Touchable.h"
#include "engine/input/Input.h"
#include "engine/runtime/Journal.h"
#include "engine/system/Device.h"

namespace Engine {
namespace {

/// How far a press must move to become a drag, as a fraction of the screen's height: fingers are unsteady.
constexpr float DragThreshold = 0.02f;

/// Returns the nearest object, at or above this one, with a component that implements the interface.
template <class Listener>
Ref<SceneObject> FindListener(const Ref<SceneObject>& object) {
    if (!object) return nullptr;
    const Ref<Listener> listener = object->FindInAncestors<Listener>();
    return listener ? listener.template As<Component>()->GetObject() : nullptr;
}

template <class Listener>
void Send(const Ref<SceneObject>& object, void (Listener::*operation)(const PointerEvent&),
          const PointerEvent& event, const char* what) {
    if (!object) return;
    for (const Ref<Listener>& listener : object->GetComponents<Listener>()) {
        if (listener) Guard(what, [&] { (listener.Get()->*operation)(event); });
    }
}

/// Whether the object, or one above it, responds to a press or a drag.
bool Answers(const Ref<SceneObject>& object) {
    return object &&
           (object->FindInAncestors<Touchable>() || object->FindInAncestors<PointerDownListener>() ||
            object->FindInAncestors<PointerUpListener>() || object->FindInAncestors<PointerClickListener>() ||
            object->FindInAncestors<DragBeginListener>() || object->FindInAncestors<DragListener>() ||
            object->FindInAncestors<DragEndListener>());
}

Ref<Touchable> TouchableAt(const Ref<SceneObject>& object) {
    return object ? object->FindInAncestors<Touchable>() : nullptr;
}

}  // namespace

void Pointers::Update() {
    for (const Touch& touch : std::vector(Input::Touches())) {
        if (touch.phase == TouchPhase::Began) {
            Begin(touch.fingerId, touch.position);
        } else if (touch.phase >= TouchPhase::Ended) {
            End(touch.fingerId, touch.position, touch.phase == TouchPhase::Cancelled);
        } else {
            Move(touch.fingerId, touch.position);
        }
    }
    UpdateMouse();
}

void Pointers::UpdateMouse() {
    const bool isUsable = Input::Touches().empty() && !Input::IsMouseCaptured();
    const Vector2 position = Input::MousePosition();
    if (isUsable && Input::WasPressed(MouseButton::Left)) Begin(PointerEvent::Mouse, position);
    if (Find(PointerEvent::Mouse)) {
        if (Input::IsHeld(MouseButton::Left)) {
            Move(PointerEvent::Mouse, position);
        } else {
            End(PointerEvent::Mouse, position, false);
        }
    }

    // Highlight what is under the mouse while nothing is pressed. Without a mouse, as on phones, the position
    // stays zero.
    const bool isResting = isUsable && _presses.empty() && position != Vector2::Zero;
    const Ref<SceneObject> hit = isResting ? _canvases.ObjectAt(position) : Ref<SceneObject>();
    const Ref<Touchable> hovered = TouchableAt(hit);
    const bool isPressed =
        std::ranges::any_of(_presses, [&](const Press& press) { return press.touchable == _hovered; });
    if (_hovered && _hovered != hovered && !isPressed) _hovered->SetPointer(false, false);
    if (hovered) hovered->SetPointer(true, false);
    _hovered = hovered;
    if (const float notches = Input::MouseWheel(); hit && notches != 0) {
        if (const Ref<ScrollArea> area = hit->FindInAncestors<ScrollArea>()) area->Scroll(notches);
    }
}

void Pointers::Begin(int pointerId, Vector2 position) {
    const Ref<SceneObject> hit = _canvases.ObjectAt(position);
    TextInput::EndEditingOutside(hit);
    if (!hit) return;
    if (Answers(hit)) pointerId == PointerEvent::Mouse ? Input::TakeMouse() : Input::TakeTouch(pointerId);

    Press press;
    press.event = {pointerId, position, position, {}, hit};
    press.up = FindListener<PointerUpListener>(hit);
    const Ref<ScrollArea> list = hit->FindInAncestors<ScrollArea>();
    if (!list || !list->IsScrollingFast()) {  // otherwise, the press only stops the list
        press.click = FindListener<PointerClickListener>(hit);
        press.touchable = TouchableAt(hit);
    }
    _presses.push_back(press);
    if (press.touchable) press.touchable->SetPointer(true, true);
    Send(FindListener<PointerDownListener>(hit), &PointerDownListener::OnPointerDown, press.event,
         "OnPointerDown");
}

Pointers::Press* Pointers::Find(int pointerId) {
    const auto found = std::find_if(_presses.begin(), _presses.end(),
                                    [&](const Press& press) { return press.event.pointerId == pointerId; });
    return found == _presses.end() ? nullptr : &*found;
}

void Pointers::Move(int pointerId, Vector2 position) {
    Press* const press = Find(pointerId);
    if (!press || position == press->event.position) return;
    press->event.movement = position - press->event.position;
    press->event.position = position;
    if (press->touchable) {
        const bool isOver = TouchableAt(_canvases.ObjectAt(position)) == press->touchable;
        press->touchable->SetPointer(isOver, true);
    }
    if (!press->isDragging) {
        const float threshold = DragThreshold * float(Device::Current().screen.height);
        if (Vector2::Distance(position, press->event.pressPosition) < threshold) return;
        BeginDrag(*press);
    }
    Send(press->drag, &DragListener::OnDrag, press->event, "OnDrag");
}

void Pointers::BeginDrag(Press& press) {
    const Vector2 way = press.event.position - press.event.pressPosition;
    Ref<SceneObject> object = press.event.object;
    while (object) {
        const bool listens = object->GetComponent<DragBeginListener>() ||
                             object->GetComponent<DragListener>() || object->GetComponent<DragEndListener>();
        const Ref<DragBeginListener> listener = object->GetComponent<DragBeginListener>();
        if (listens && (!listener || listener->WantsDrag(way))) break;
        const Ref<Transform> parent = object->GetTransform()->Parent();
        object = parent ? parent->GetObject() : nullptr;
    }
    if (!object) return;

    press.isDragging = true;
    press.drag = object;
    press.click = nullptr;
    // Release a button that is part of what is being dragged.
    if (press.touchable && press.touchable->GetObject() != object) {
        press.touchable->SetPointer(false, false);
        press.touchable = nullptr;
    }
    if (press.up != object) SendUp(press);
    Send(object, &DragBeginListener::OnDragBegin, press.event, "OnDragBegin");
}

void Pointers::SendUp(Press& press) {
    Send(std::exchange(press.up, nullptr), &PointerUpListener::OnPointerUp, press.event, "OnPointerUp");
}

void Pointers::SendDragEnd(Press& press) {
    Send(std::exchange(press.drag, nullptr), &DragEndListener::OnDragEnd, press.event, "OnDragEnd");
}

void Pointers::End(int pointerId, Vector2 position, bool isCancelled) {
    Move(pointerId, position);  // a quick flick only moves as it ends, and is not a click
    const Press* const found = Find(pointerId);
    if (!found) return;
    Press press = *found;
    _presses.erase(_presses.begin() + (found - _presses.data()));
    press.event.movement = {};

    if (press.touchable) press.touchable->SetPointer(false, false);
    SendUp(press);
    SendDragEnd(press);
    const bool isOnSame = FindListener<PointerClickListener>(_canvases.ObjectAt(position)) == press.click;
    if (!isCancelled && press.click && isOnSame) {
        Send(press.click, &PointerClickListener::OnPointerClick, press.event, "OnPointerClick");
    }
}

void Pointers::ReleaseInactive() {
    const auto isInactive = [](const Ref<SceneObject>& object) { return object && !object->IsActive(); };
    for (Press& press : _presses) {
        if (!press.event.object || !press.event.object->IsActive()) {
            const int pointer = press.event.pointerId;
            pointer == PointerEvent::Mouse ? Input::FreeMouse() : Input::FreeTouch(pointer);
        }
        if (isInactive(press.click)) press.click = nullptr;
        if (isInactive(press.drag)) SendDragEnd(press);
        if (isInactive(press.up)) SendUp(press);
    }
}

}  // namespace Engine
