#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// Sits on a button that shows a view, and hides it when it is shown.
class ViewSwitch : public Component {
    REFLECTED(ViewSwitch, Component)

  protected:
    void WhenCreated() override;

  private:
    Ref<View> _view;
};

}  // namespace Vornhelm::Tarnwick::UI
