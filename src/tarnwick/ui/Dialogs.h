#pragma once

#include "tarnwick/ui/Dialog.h"

namespace Vornhelm::Tarnwick::UI {

/// Makes dialogs, each over those that are open already. They go with the scene in which they were made.
///
///     const Ref<Dialog> question = Dialogs::CreateConfirm(title, text);
///     co_await question->WaitForButton();
///     if (question->PressedButton() == Dialogs::OkButton()) …
class Dialogs : public Component {
    REFLECTED(Dialogs, Component)

  public:
    using Text = std::optional<std::string>;  // missing ones are empty, unless it says otherwise
    using Buttons = std::vector<DialogButtonRef>;

    /// They speak the language in which a dialog is made.
    static const DialogButtonRef& OkButton();
    static const DialogButtonRef& CancelButton();

    // --- Hidden ones, to be shown by ShowWithResult or WaitForButton ---

    static Ref<Dialog> Create();
    static Ref<Dialog> Create(const Text& title, const Text& content, const Buttons& buttons);
    static Ref<Dialog> Create(const Text& title, const AssetRef<Sprite>& content, const Buttons& buttons);
    /// A question with OkButton and CancelButton.
    static Ref<Dialog> CreateConfirm(const Text& title, const Text& message);

    // --- Shown ones ---

    /// Without buttons: stays until the caller hides it.
    static Ref<Dialog> ShowMessage(const Text& title, const Text& message);
    /// With an OK button, which runs the action if there is one. Missing texts raise ArgumentNullError.
    static Ref<Dialog> ShowAlert(const Text& title, const Text& message, Action<> action = nullptr);

    /// Whether one lies over everything else: whoever plays waits until it has gone.
    static bool IsAnyShown();

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    static Ref<Dialogs> Instance();
    static inline Ref<Dialogs> _instance;

    Ref<Dialog> _dialogPrefab;
};

}  // namespace Vornhelm::Tarnwick::UI
