#pragma once

#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::UI {

/// A base for dialogs with a layout of their own. Showing one puts it in front of everything on its canvas.
class BaseDialog : public View {
    REFLECTED(BaseDialog, View)

  public:
    void Show() override;
    /// Called by the close button.
    virtual void Close() { Hide(); }

  protected:
    BaseDialog() = default;
    /// Overrides call this first.
    void WhenCreated() override;

  private:
    /// May be missing.
    Ref<CloseButton> _closeButton;
    Ref<Transform> _canvasTransform;
};

}  // namespace Vornhelm::Tarnwick::UI
