#include "tarnwick/controls/ClingingButton.h"

#include "tarnwick/controls/InteractableButton.h"
#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ClingingButton, _clickedImage, _unclickedImage)

void ClingingButton::WhenCreated() {
    const auto button = ComponentExtensions::GetRequiredComponent<InteractableButton>(GetObject());
    button->AddDownHandler({this, &ClingingButton::Toggle});
    SetOn(false);
}

void ClingingButton::SetOn(bool isOn) {
    _isOn = isOn;
    _clickedImage->SetEnabled(isOn);
    _unclickedImage->SetEnabled(!isOn);
}

}  // namespace Vornhelm::Tarnwick::Controls
