#include "tarnwick/ui/Dialog.h"

#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(Dialog, _titleText, _contentText, _contentImage, _buttonPrefab, _rectTransform, _progressIndicator)

void Dialog::WhenCreated() {
    _buttonPrefab->GetObject()->SetActive(false);
    _background = ComponentExtensions::GetRequiredComponent<Image>(Ref(this));
    _backgroundColor = _background->GetColor();
    _progressIndicator->SetActive(true);
}

void Dialog::SetContentText(const std::optional<std::string>& text) {
    _contentText->SetText(text.value_or(""));
    _contentText->GetObject()->SetActive(true);
    _contentImage->GetObject()->SetActive(false);
}

void Dialog::SetContentImage(const AssetRef<Sprite>& sprite) {
    _contentImage->SetSprite(sprite);
    _contentImage->FitSprite();
    _contentText->GetObject()->SetActive(false);
    _contentImage->GetObject()->SetActive(true);
}

void Dialog::AddButton(const DialogButtonRef& button) {
    if (!button) throw ArgumentNullError("there is no button to add");
    _buttonCount++;
    const Ref<Button> added = Copy(_buttonPrefab, _buttonPrefab->GetTransform()->Parent());
    if (_buttonCount > 1) added->GetObject()->SetName("Button" + std::to_string(_buttonCount));
    added->GetObject()->FindInDescendants<Label>(true)->SetText(button->Name());
    added->Clicked().Add(Engine::Action<>(this, [this, button] { _pressedButton = button; }));
    added->GetObject()->SetActive(true);
    _lastButton = added;
    _progressIndicator->SetActive(false);
    if (_buttonCount >= 3) {
        _rectTransform->SetWidth(_rectTransform->Width() + RectangleOf(*added).Width());
    }
}

void Dialog::AddButtons(const std::vector<DialogButtonRef>& buttons) {
    for (const DialogButtonRef& button : buttons) AddButton(button);
}

void Dialog::SetBackgroundVisible(bool visible) {
    _background->SetColor(visible ? _backgroundColor : Color(0, 0, 0, 0));
}

void Dialog::ShowWithResult(Engine::Action<const DialogButtonRef&> callback) {
    if (!callback) throw ArgumentNullError("there is no callback for the dialog's result");
    _resultCallback = std::move(callback);
    View::Show();
    StartRoutine(WaitForButton());
}

Routine Dialog::WaitForButton() {
    Show();
    while (!_pressedButton) {
        co_yield Wait::Frame();
        if (!IsLive()) co_return;  // its scene is gone, or its owner has hidden it
    }
    std::exception_ptr failure;
    try {
        if (_resultCallback) _resultCallback(_pressedButton);
    } catch (...) {
        failure = std::current_exception();
    }
    co_yield Wait::Frame();
    if (IsLive()) Hide();
    if (failure) std::rethrow_exception(failure);
}

void Dialog::Hide() {
    View::Hide();
    Destroy(GetObject());
}

}  // namespace Vornhelm::Tarnwick::UI
