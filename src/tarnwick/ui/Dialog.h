#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/BackKey.h"
#include "tarnwick/ui/DialogButton.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// A message in front of everything else, with buttons to answer it. Created by `Dialogs`. A dialog can only
/// be shown once, because hiding it destroys it.
class Dialog : public View {
    REFLECTED(Dialog, View)

  public:
    // --- Contents; a missing text counts as empty ---

    const std::string& Title() const { return _titleText->Text(); }
    void SetTitle(const std::optional<std::string>& title) { _titleText->SetText(title.value_or("")); }
    void SetContentText(const std::optional<std::string>& text);
    /// Shows a picture in place of the text, in its own size.
    void SetContentImage(const AssetRef<Sprite>& sprite);

    /// Without any button, the dialog shows a progress indicator. The Escape key presses the last button.
    void AddButton(const DialogButtonRef& button);
    void AddButtons(const std::vector<DialogButtonRef>& buttons);

    /// Sets whether the dialog darkens what is behind it. It blocks touches there in any case.
    void SetBackgroundVisible(bool visible);

    // --- Answer ---

    /// Shows the dialog, calls back once with the pressed button, and then hides the dialog.
    void ShowWithResult(Engine::Action<const DialogButtonRef&> callback);
    /// The same for code that waits: `co_await dialog->WaitForButton()`, then read PressedButton. It also
    /// ends if the dialog closes without an answer.
    Routine WaitForButton();
    /// Returns null until a button is pressed. It can still be called right after the dialog has closed.
    const DialogButtonRef& PressedButton() const { return _pressedButton; }

    void Hide() override;

  protected:
    void WhenCreated() override;
    void EachFrame() override { BackKey::Press(_lastButton); }

  private:
    Ref<Label> _titleText;
    Ref<Label> _contentText;
    Ref<Image> _contentImage;
    /// Stays hidden. Its copies become its siblings.
    Ref<Button> _buttonPrefab;
    /// Grows wider with the third and each further button.
    Ref<RectTransform> _rectTransform;
    Ref<SceneObject> _progressIndicator;

    Ref<Image> _background;
    Color _backgroundColor;
    int _buttonCount = 0;
    Ref<Button> _lastButton;
    DialogButtonRef _pressedButton;
    Engine::Action<const DialogButtonRef&> _resultCallback;
};

}  // namespace Vornhelm::Tarnwick::UI
