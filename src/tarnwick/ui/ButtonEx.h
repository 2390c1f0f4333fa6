#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// A button whose label takes on the tint of its state.
class ButtonEx : public Button {
    REFLECTED(ButtonEx, Button)

  protected:
    void WhenCreated() override;
    void ShowState(TouchState state, bool instant) override;

  private:
    Ref<Label> _label;
};

/// Beside a button: it clicks audibly.
class ButtonClickPlay : public Component {
    REFLECTED(ButtonClickPlay, Component)

  protected:
    void WhenCreated() override;
};

}  // namespace Vornhelm::Tarnwick::UI
