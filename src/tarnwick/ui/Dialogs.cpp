#include "tarnwick/ui/Dialogs.h"

#include <algorithm>

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(Dialogs, _dialogPrefab)

namespace {

/// A button with a term in the current language.
class TermButton : public DialogButton {
  public:
    explicit TermButton(LocalizationTerms::Text (*term)()) : _term(term) {}
    std::string Name() const override { return _term().value_or(""); }

  private:
    LocalizationTerms::Text (*const _term)();
};

}  // namespace

const DialogButtonRef& Dialogs::OkButton() {
    static const auto& button =
        *new DialogButtonRef(std::make_shared<TermButton>(&LocalizationTerms::Common::Ok));
    return button;
}
const DialogButtonRef& Dialogs::CancelButton() {
    static const auto& button =
        *new DialogButtonRef(std::make_shared<TermButton>(&LocalizationTerms::Common::Cancel));
    return button;
}

Ref<Dialogs> Dialogs::Instance() {
    if (!_instance) {
        const Ref<SceneObject> made = Engine::Copy(ResourceLoader::Load<SceneObject>("UI/Dialogs"));
        _instance = ComponentExtensions::GetRequiredComponent<Dialogs>(made);
    }
    return _instance;
}
void Dialogs::WhenCreated() {
    _dialogPrefab->GetObject()->SetActive(false);
}
void Dialogs::WhenDestroyed() {
    _instance = nullptr;
}

bool Dialogs::IsAnyShown() {
    return _instance && std::ranges::any_of(_instance->GetTransform()->Children(), [](const auto& dialog) {
               return dialog->GetObject()->IsActiveSelf();
           });
}

Ref<Dialog> Dialogs::Create() {
    const Ref<Dialogs> dialogs = Instance();
    const Ref<Dialog> dialog = Copy(dialogs->_dialogPrefab, dialogs->GetTransform());
    dialog->GetObject()->SetActive(true);  // so that it initialises itself
    dialog->GetObject()->SetActive(false);
    return dialog;
}

Ref<Dialog> Dialogs::Create(const Text& title, const Text& content, const Buttons& buttons) {
    const Ref<Dialog> dialog = Create();
    dialog->SetTitle(title);
    dialog->SetContentText(content);
    dialog->AddButtons(buttons);
    return dialog;
}
Ref<Dialog> Dialogs::Create(const Text& title, const AssetRef<Sprite>& content, const Buttons& buttons) {
    const Ref<Dialog> dialog = Create();
    dialog->SetTitle(title);
    dialog->SetContentImage(content);
    dialog->AddButtons(buttons);
    return dialog;
}
Ref<Dialog> Dialogs::CreateConfirm(const Text& title, const Text& message) {
    return Create(title, message, {OkButton(), CancelButton()});
}

Ref<Dialog> Dialogs::ShowMessage(const Text& title, const Text& message) {
    const Ref<Dialog> dialog = Create(title, message, {});
    dialog->Show();
    return dialog;
}
Ref<Dialog> Dialogs::ShowAlert(const Text& title, const Text& message, Action<> action) {
    if (!title) throw ArgumentNullError("an alert needs a title");
    if (!message) throw ArgumentNullError("an alert needs a message");
    const auto ok = std::make_shared<DialogButton>(LocalizationTerms::Common::Ok().value_or(""));
    const Ref<Dialog> dialog = Create(title, message, {ok});
    dialog->ShowWithResult([action = std::move(action)](const DialogButtonRef&) {
        if (action) action();
    });
    return dialog;
}

}  // namespace Vornhelm::Tarnwick::UI
