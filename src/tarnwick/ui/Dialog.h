#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/BackKey.h"
#include "tarnwick/ui/DialogButton.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// A message over everything else, with buttons to answer it. `Dialogs` makes them. A dialog is shown once:
/// hiding it destroys it.
class Dialog : public View {
    REFLECTED(Dialog, View)

  public:
    // --- What it says. Missing texts are empty. ---

    const std::string& Title() const { return _titleText->Text(); }
    void SetTitle(const std::optional<std::string>& title) { _titleText->SetText(title.value_or("")); }
    void SetContentText(const std::optional<std::string>& text);
    /// In place of the text, in its own size.
    void SetContentImage(const AssetRef<Sprite>& sprite);

    /// Without any button it shows that something is going on. The last one cancels or agrees: the Escape key
    /// presses it too.
    void AddButton(const DialogButtonRef& button);
    void AddButtons(const std::vector<DialogButtonRef>& buttons);

    /// Whether it darkens what lies behind. It takes the touches there in any case.
    void SetBackgroundVisible(bool visible);

    // --- The answer ---

    /// Shows it and calls once with the pressed button; then it hides by itself.
    void ShowWithResult(Engine::Action<const DialogButtonRef&> callback);
    /// The same for those who wait: `co_await dialog->WaitForButton()`, then look at PressedButton. It also
    /// ends when the dialog goes unanswered.
    Routine WaitForButton();
    /// Null before any press. It can still be read once the dialog has gone.
    const DialogButtonRef& PressedButton() const { return _pressedButton; }

    void Hide() override;

  protected:
    void WhenCreated() override;
    void EachFrame() override { BackKey::Press(_lastButton); }

  private:
    Ref<Label> _titleText;
    Ref<Label> _contentText;
    Ref<Image> _contentImage;
    /// Stays hidden; its copies go below its parent.
    Ref<Button> _buttonPrefab;
    /// Gets wider with the third and each further button.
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
