#pragma once

#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// A button of the touch controls. The player's own layout refers to it by the name of its object.
class InteractableButton : public InteractableZone {
    REFLECTED(InteractableButton, InteractableZone)

  public:
    bool IsPressed() const { return _isPressed; }
    void AddDownHandler(Action<> handler) { _down.Add(std::move(handler)); }

  protected:
    void OnTouchDown(const TouchInfo& touch) override;
    void OnTouchUp(const TouchInfo& touch) override;

  private:
    void SetPressed(bool isPressed);

    bool _isPressed = false;
    Event<> _down;
};

}  // namespace Vornhelm::Tarnwick::Controls
