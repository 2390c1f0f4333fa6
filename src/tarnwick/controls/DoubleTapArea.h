#pragma once

#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// Detects two quick taps in the same place.
class DoubleTapArea : public InteractableZone {
    REFLECTED(DoubleTapArea, InteractableZone)

  public:
    void AddDoubleTapHandler(Action<> handler) { _doubleTap.Add(std::move(handler)); }
    /// Ignores taps on `_except`.
    bool Contains(const TouchInfo& touch) const override;

  protected:
    void OnTouchDown(const TouchInfo& touch) override;
    void OnTouchUp(const TouchInfo& touch) override;

  private:
    enum class TapState { FirstTapEnter = 0, FirstTapExit = 1, NoTap = 2 };

    /// Whether the touch is soon enough after the start of the first tap, and closer to it than `distance`.
    bool IsNearFirstTap(const TouchInfo& touch, float distance) const;

    float _nextTapWaitTime = 0;  // seconds, from the first touch to the second one
    float _firstTapTriggerDeviation = 0, _secondTapTriggerDeviation = 0;  // canvas units
    Ref<InteractableZone> _except;

    TapState _state = TapState::NoTap;
    Vector3 _firstTapPosition;
    double _firstTapTime = 0;
    Event<> _doubleTap;
};

}  // namespace Vornhelm::Tarnwick::Controls
