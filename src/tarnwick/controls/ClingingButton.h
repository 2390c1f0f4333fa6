#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Controls {

/// Turns the `InteractableButton` of the same object into a switch: each press turns it on or off.
class ClingingButton : public Component {
    REFLECTED(ClingingButton, Component)

  public:
    bool IsOn() const { return _isOn; }
    void SetOn(bool isOn);

  protected:
    void WhenCreated() override;

  private:
    void Toggle() { SetOn(!_isOn); }

    Ref<Image> _clickedImage, _unclickedImage;
    bool _isOn = false;
};

}  // namespace Vornhelm::Tarnwick::Controls
