#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/BaseDialog.h"

namespace Vornhelm::Tarnwick::Game {

/// Counts the seconds in which a lost player may come back.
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
