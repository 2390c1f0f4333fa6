#include "tarnwick/main/profile/AvatarSelectDialog.h"

#include <utility>

#include "tarnwick/ui/TextureScaler.h"

namespace Vornhelm::Tarnwick::Main::Profile {

FIELDS(AvatarSelectDialog, _libraryView, _loadFromGallery, _chooseFromLibrary)

void AvatarSelectDialog::WhenCreated() {
    BaseDialog::WhenCreated();
    _loadFromGallery->Clicked().Add(this, &AvatarSelectDialog::OnGalleryButton);
    _chooseFromLibrary->Clicked().Add(this, &AvatarSelectDialog::OnLibraryButton);
    _libraryView->Hide();
    _libraryView->AddVisibilityChangedHandler({this, &AvatarSelectDialog::OnLibraryVisibilityChanged});
}

// --- Opening and closing ---

void AvatarSelectDialog::Show(Callback callback) {
    if (!callback) throw ArgumentNullError("there is no callback for the picture");
    _callback = std::move(callback);
    _loadFromGallery->SetInteractable(_picker->IsAvailable());
    BaseDialog::Show();
}

void AvatarSelectDialog::Finish(const AssetRef<Texture>& picture) {
    constexpr int side = 192;
    if (picture) TextureScaler::Scale(*picture, side, side);
    _result = picture;
    Hide();
}

void AvatarSelectDialog::Hide() {
    // After a choice, the library calls back twice, but only the first call counts.
    const Callback callback = std::exchange(_callback, nullptr);
    const AssetRef<Texture> result = std::exchange(_result, nullptr);
    if (callback) callback(result);
    BaseDialog::Hide();
}

// --- The player's own pictures ---

void AvatarSelectDialog::OnGalleryButton() {
    _picker->PickImage({this, &AvatarSelectDialog::Finish});
}

// --- The game's pictures ---

void AvatarSelectDialog::OnLibraryButton() {
    _libraryView->Show({this, &AvatarSelectDialog::OnLibrarySpriteChosen});
}

void AvatarSelectDialog::OnLibraryVisibilityChanged(bool shown) {
    GetObject()->SetActive(!shown);
}

void AvatarSelectDialog::OnLibrarySpriteChosen(const AssetRef<Sprite>& sprite) {
    if (!sprite) return Finish(nullptr);
    const Rect area = sprite->Rectangle();
    const auto picture = MakeAsset<Texture>(int(area.width), int(area.height));
    picture->SetPixels(
        sprite->GetTexture()->GetPixels(int(area.x), int(area.y), int(area.width), int(area.height)));
    picture->Apply();
    Finish(picture);
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
