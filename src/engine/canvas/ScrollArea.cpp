#include "engine/canvas/ScrollArea.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Clock.h"

namespace Engine {

FIELDS(ScrollArea, _content)

namespace {

constexpr float SpeedKeptPerSecond = 0.135f;
constexpr float Slowest = 10;     // canvas units per second; anything slower stops
constexpr float ReturnRate = 12;  // per second, for returning from beyond the ends
constexpr float BrakeRate = 20;   // per second, for movement beyond the ends
constexpr float Notch = 150;      // canvas units
constexpr float GlideRate = 14;   // per second
constexpr float Stretch = 0.55f;  // how easily it can be pulled beyond its ends

}  // namespace

ScrollArea::Extent ScrollArea::GetExtent() const {
    const RectTransform& area = RectangleOf(*this);
    const Rect view = area.LocalRect(), content = _content->LocalRect();
    const float top = area.PointFrom(*_content, {0, content.y + content.height}).y;
    const float bottom = area.PointFrom(*_content, {0, content.y}).y;
    return {top - (view.y + view.height), std::max(0.0f, top - bottom - view.height)};
}

float ScrollArea::Overshoot() const {
    const auto [top, most] = GetExtent();
    // Short content rests at the top or at the bottom, depending on its pivot.
    const float slack = most > 0 ? 0 : RectangleOf(*this).Height() - _content->Height();
    const float rest = _content->Pivot().y < 0.5f ? -slack : 0;
    return top < rest ? top - rest : top > rest + most ? top - rest - most : 0;
}

float ScrollArea::VerticalPosition() const {
    if (!_content) return 1;
    const auto [top, most] = GetExtent();
    return most < 0.01f ? 1 : 1 - top / most;
}

void ScrollArea::SetVerticalPosition(float position) {
    if (!_content) return;
    _speed = _glide = 0;
    const auto [top, most] = GetExtent();
    MoveContent((1 - position) * most - top);
    if (most == 0) MoveContent(-Overshoot());
}

void ScrollArea::MoveContent(float up) {
    if (up != 0) _content->SetAnchoredPosition(_content->AnchoredPosition() + Vector2{0, up});
}

void ScrollArea::Scroll(float notches) {
    _speed = 0;
    _glide -= notches * Notch;
}

void ScrollArea::OnPointerDown(const PointerEvent& event) {
    _speed = _glide = 0;
}
void ScrollArea::OnDragBegin(const PointerEvent& event) {
    _isDragged = true;
    _dragged = _speed = _glide = 0;
}

void ScrollArea::OnDrag(const PointerEvent& event) {
    if (!_content) return;
    _isDragged = true;  // even if another finger has ended its drag
    const RectTransform& area = RectangleOf(*this);
    float movement = event.movement.y / std::max(0.0001f, area.WorldScale().y);
    const float beyond = Overshoot();
    if (beyond * movement > 0) {
        // The farther it is pulled, the less it follows.
        const float share = 1 - std::min(1.0f, std::abs(beyond) / std::max(1.0f, area.Height() * Stretch));
        movement *= Stretch * share * share;
    }
    MoveContent(movement);
    _dragged += movement;
}
void ScrollArea::OnDragEnd(const PointerEvent& event) {
    _isDragged = false;
}

void ScrollArea::EachLateFrame() {
    if (!_content) return;
    const float seconds = Clock::UnscaledFrameTime();
    if (_isDragged || _dragged != 0) {  // the last part of a drag arrives with its end
        // Smooth the speed, so that the final one does not depend on a single frame.
        const float speed = seconds > 0 ? Lerp(_speed, _dragged / seconds, seconds * 20) : _speed;
        // Ignore a drop in the last frame: the finger was lifted during it, and moved in only a part of it.
        if (_isDragged || std::abs(speed) > std::abs(_speed)) _speed = speed;
        _dragged = 0;
    } else {
        const float beyond = Overshoot();
        _speed *=
            beyond * _speed > 0 ? std::exp(-BrakeRate * seconds) : std::pow(SpeedKeptPerSecond, seconds);
        if (std::abs(_speed) < Slowest) _speed = 0;
        const float glide = _glide * (1 - std::exp(-GlideRate * seconds));
        _glide = std::abs(_glide) < 0.5f || beyond * _glide > 0 ? 0 : _glide - glide;
        MoveContent(_speed * seconds + glide);
        const float back = -Overshoot();
        MoveContent(std::abs(back) < 0.5f ? back : back * (1 - std::exp(-ReturnRate * seconds)));
    }

    const Vector2 position{0, VerticalPosition()};
    const float top = GetExtent().top;
    if (position == _lastPosition && top == _lastTop) return;
    _lastPosition = position;
    _lastTop = top;
    _changed.Raise(position);
}

}  // namespace Engine
