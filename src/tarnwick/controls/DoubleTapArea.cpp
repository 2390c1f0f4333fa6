#include "tarnwick/controls/DoubleTapArea.h"

#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(DoubleTapArea, _nextTapWaitTime, _firstTapTriggerDeviation, _secondTapTriggerDeviation, _except)

bool DoubleTapArea::Contains(const TouchInfo& touch) const {
    const bool isExcepted = _except && _except->TouchRectangle() && _except->Contains(touch);
    return !isExcepted && InteractableZone::Contains(touch);
}

bool DoubleTapArea::IsNearFirstTap(const TouchInfo& touch, float distance) const {
    return Clock::Time() - _firstTapTime < _nextTapWaitTime &&
           Vector3::Distance(_firstTapPosition, touch.LocalPosition()) < distance;
}

void DoubleTapArea::OnTouchDown(const TouchInfo& touch) {
    if (_state == TapState::NoTap) {
        _firstTapPosition = touch.LocalPosition();
        _firstTapTime = Clock::Time();
        _state = TapState::FirstTapEnter;
        return;
    }
    const bool isSecondTap =
        _state == TapState::FirstTapExit && IsNearFirstTap(touch, _secondTapTriggerDeviation);
    _state = TapState::NoTap;
    if (isSecondTap) _doubleTap.Raise();
}

void DoubleTapArea::OnTouchUp(const TouchInfo& touch) {
    const bool wasTap = _state == TapState::FirstTapEnter && IsNearFirstTap(touch, _firstTapTriggerDeviation);
    _state = wasTap ? TapState::FirstTapExit : TapState::NoTap;
}

}  // namespace Vornhelm::Tarnwick::Controls
