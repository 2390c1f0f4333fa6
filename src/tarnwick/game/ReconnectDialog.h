#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/BaseDialog.h"

namespace Vornhelm::Tarnwick::Game {

/// The countdown shown while a disconnected player can still return.
class ReconnectDialog : public BaseDialog {
    REFLECTED(ReconnectDialog, BaseDialog)

  public:
    using BaseDialog::Show;
    void Show(float seconds);

  private:
    Routine CountdownRoutine(float seconds);

    Ref<Label> _timerText;
};

}  // namespace Vornhelm::Tarnwick::Game
