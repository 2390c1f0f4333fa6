#pragma once

#include "tarnwick/ui/Dialog.h"

namespace Vornhelm::Tarnwick::UI {

/// Creates dialogs, each in front of those that are already open. They are destroyed with the scene in which
/// they were created.
///
///     const Ref<Dialog> question = Dialogs::CreateConfirm(title, text);
///     co_await question->WaitForButton();
///     if (question->PressedButton() == Dialogs::OkButton()) …
class Dialogs : public Component {
    REFLECTED(Dialogs, Component)

  public:
    using Text = std::optional<std::string>;  // a missing one counts as empty unless stated otherwise
    using Buttons = std::vector<DialogButtonRef>;

    /// Their texts are in the language that is set when a dialog is created.
    static const DialogButtonRef& OkButton();
    static const DialogButtonRef& CancelButton();

    // --- Hidden dialogs, for the caller to show ---

    static Ref<Dialog> Create();
    static Ref<Dialog> Create(const Text& title, const Text& content, const Buttons& buttons);
    static Ref<Dialog> Create(const Text& title, const AssetRef<Sprite>& content, const Buttons& buttons);
    /// Creates a question with OkButton and CancelButton.
    static Ref<Dialog> CreateConfirm(const Text& title, const Text& message);

    // --- Visible dialogs ---

    /// Shows a dialog without buttons, which stays until the caller hides it.
    static Ref<Dialog> ShowMessage(const Text& title, const Text& message);
    /// Shows a dialog with an OK button, which runs the action, if any. Throws ArgumentNullError if a text is
    /// missing.
    static Ref<Dialog> ShowAlert(const Text& title, const Text& message, Action<> action = nullptr);

    /// Whether one of these dialogs is open. In a match, the local player cannot act until it is closed.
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
