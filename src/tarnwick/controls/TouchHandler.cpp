#include "tarnwick/controls/TouchHandler.h"

#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
#include "engine/system/Device.h"
#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

static constexpr int MouseId = -1;

void TouchHandler::Initialize(const Ref<RectTransform>& interactiveArea,
                              std::vector<Ref<InteractableZone>> zones) {
    if (!interactiveArea) throw ArgumentNullError("touches need an area");
    _interactiveArea = interactiveArea;
    _zones = std::move(zones);
    std::ranges::sort(_zones, std::greater<>(), [](const auto& zone) { return zone->Priority(); });
}

TouchInfo* TouchHandler::FindTouch(std::vector<TouchInfo>& touches, int TouchInfo::*number, int value) {
    const auto found = std::ranges::find(touches, value, number);
    return found == touches.end() ? nullptr : &*found;
}

void TouchHandler::CollectTouches() {
    std::swap(_touches, _formerTouches);
    _touches.clear();
    // If touches were not collected for a while, the same ids may belong to other fingers now.
    if (std::exchange(_lastFrame, Clock::FrameCount()) < Clock::FrameCount() - 1) _formerTouches.clear();
    _firstNewId = _nextId;

    for (const Touch& touch : Input::Touches()) {
        if (!touch.isTaken) Collect(touch.fingerId, touch.phase, touch.position);
    }
    if (Device::Current().IsMobile() || Input::IsMouseTaken()) return;
    const bool isReleased = Input::WasReleased(MouseButton::Left);
    if (!isReleased && !Input::IsHeld(MouseButton::Left)) return;
    const TouchPhase phase = Input::WasPressed(MouseButton::Left) ? TouchPhase::Began
                             : isReleased                         ? TouchPhase::Ended
                                                                  : TouchPhase::Moved;
    Collect(MouseId, phase, Input::MousePosition());
}

void TouchHandler::Collect(int fingerId, TouchPhase phase, Vector2 position) {
    const TouchInfo* const former =
        phase == TouchPhase::Began ? nullptr : FindTouch(_formerTouches, &TouchInfo::FingerId, fingerId);
    TouchInfo touch;
    if (former) {
        touch = *former;
    } else {
        touch.Time = Clock::Time();
        touch.FingerId = fingerId;
        touch.Id = _nextId++;
        touch.Area = _interactiveArea;
    }
    touch.Position = {position.x, position.y, 0};
    touch.Phase = phase;
    _touches.push_back(std::move(touch));
}

void TouchHandler::ResetTouches() {
    _touches.clear();
    for (const auto& zone : _zones) zone->ResetTouches();
}

void TouchHandler::DispatchTouches() {
    for (const auto& zone : _zones) {
        if (!zone->CapturedTouch()) continue;
        if (const TouchInfo* const touch = FindTouch(_touches, &TouchInfo::Id, zone->CapturedTouch()->Id)) {
            zone->TrackTouch(*touch);
        } else {
            zone->ReleaseTouch();
        }
    }
    for (const auto& zone : _zones) {
        if (!zone->TouchRectangle() || zone->CapturedTouch()) continue;
        const auto isFor = [&](const TouchInfo& touch) {
            return touch.Id >= _firstNewId && !touch.IsCaptured && zone->Contains(touch);
        };
        const auto found = std::ranges::find_if(_touches, isFor);
        if (found != _touches.end()) zone->Capture(*found);
    }
}

}  // namespace Vornhelm::Tarnwick::Controls
