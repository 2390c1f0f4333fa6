#pragma once

#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::UI {

/// Base of the dialogs that are laid out by hand. Shown, one comes before everything else on its canvas.
class BaseDialog : public View {
    REFLECTED(BaseDialog, View)

  public:
    void Show() override;
    /// What the close button does.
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
