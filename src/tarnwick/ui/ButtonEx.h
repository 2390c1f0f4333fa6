#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// A button that also shows its state in the colour of its label.
class ButtonEx : public Button {
    REFLECTED(ButtonEx, Button)

  protected:
    void WhenCreated() override;
    void ShowState(TouchState state, bool instant) override;

  private:
    Ref<Label> _label;
};

/// Makes the button on the same object click audibly.
class ButtonClickPlay : public Component {
    REFLECTED(ButtonClickPlay, Component)

  protected:
    void WhenCreated() override;
};

}  // namespace Vornhelm::Tarnwick::UI
