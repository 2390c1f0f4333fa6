#pragma once

#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// Hears two quick taps at one place.
class DoubleTapArea : public InteractableZone {
    REFLECTED(DoubleTapArea, InteractableZone)

  public:
    void AddDoubleTapHandler(Action<> handler) { _doubleTap.Add(std::move(handler)); }
    /// Taps on `_except` are none of its own.
    bool Contains(const TouchInfo& touch) const override;

  protected:
    void OnTouchDown(const TouchInfo& touch) override;
    void OnTouchUp(const TouchInfo& touch) override;

  private:
    enum class TapState { FirstTapEnter = 0, FirstTapExit = 1, NoTap = 2 };

    /// Whether this can still belong to the first tap: soon enough, and less than that far away.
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
