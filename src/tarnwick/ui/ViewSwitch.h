#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// Makes the button on its object show a view, or hide it if it is visible.
class ViewSwitch : public Component {
    REFLECTED(ViewSwitch, Component)

  protected:
    void WhenCreated() override;

  private:
    Ref<View> _view;
};

}  // namespace Vornhelm::Tarnwick::UI
