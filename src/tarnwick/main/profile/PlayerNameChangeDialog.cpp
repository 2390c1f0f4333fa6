#include "tarnwick/main/profile/PlayerNameChangeDialog.h"

namespace Vornhelm::Tarnwick::Main::Profile {

FIELDS(PlayerNameChangeDialog, _inputField, _okButton)
FIELDS(PlayerNameView, _inputField)

void PlayerNameChangeDialog::WhenCreated() {
    BaseDialog::WhenCreated();
    _okButton->Clicked().Add(this, &PlayerNameChangeDialog::OnOk);
    _inputField->Submitted().Add(Action<const std::string&>(this, [this](const std::string&) { OnOk(); }));
}

void PlayerNameChangeDialog::OnOk() {
    if (_okPressed) _okPressed();
    Hide();
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
