#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/ui/BaseDialog.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// Asks the player for a new name.
class PlayerNameChangeDialog : public BaseDialog {
    REFLECTED(PlayerNameChangeDialog, BaseDialog)

  public:
    const std::string& Text() const { return _inputField->Text(); }
    void SetText(const std::string& text) { _inputField->SetText(text); }

    void SetOkPressed(Action<> action) { _okPressed = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    void OnOk();

    Ref<TextInput> _inputField;
    Ref<Button> _okButton;
    Action<> _okPressed;
};

/// A text field for a name.
class PlayerNameView : public View {
    REFLECTED(PlayerNameView, View)

  public:
    const std::string& Text() const { return _inputField->Text(); }
    void SetText(const std::string& text) { _inputField->SetText(text); }

  private:
    Ref<TextInput> _inputField;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
