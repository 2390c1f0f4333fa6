#include "tarnwick/main/profile/AvatarFromLibraryDialog.h"

#include "engine/canvas/Button.h"
#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Main::Profile {

FIELDS(AvatarFromLibraryDialog, _avatarsContainer)

void AvatarFromLibraryDialog::WhenCreated() {
    BaseDialog::WhenCreated();
    for (const Ref<Button>& button : _avatarsContainer->FindAllInDescendants<Button>()) {
        const auto image = ComponentExtensions::GetRequiredComponent<Image>(button);
        button->Clicked().Add({this, [this, image] { OnAvatarButton(image); }});
    }
}

void AvatarFromLibraryDialog::Show(Callback callback) {
    if (!callback) throw ArgumentNullError("there is no callback for the picture");
    _callback = std::move(callback);
    BaseDialog::Show();
}

void AvatarFromLibraryDialog::OnAvatarButton(const Ref<Image>& image) {
    _callback(image->GetSprite());
    Hide();
}

void AvatarFromLibraryDialog::Hide() {
    BaseDialog::Hide();
    if (_callback) _callback(nullptr);
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
