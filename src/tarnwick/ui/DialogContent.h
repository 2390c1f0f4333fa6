#pragma once

#include "tarnwick/ui/Dialog.h"

namespace Vornhelm::Tarnwick::UI {

/// Content that can close the dialog that holds it.
class DialogContent : public View {
    REFLECTED(DialogContent, View)

  public:
    void SetDialog(const Ref<Dialog>& dialog) { _dialog = dialog; }

  protected:
    void CloseDialog() { _dialog->Hide(); }

  private:
    Ref<Dialog> _dialog;
};

}  // namespace Vornhelm::Tarnwick::UI
