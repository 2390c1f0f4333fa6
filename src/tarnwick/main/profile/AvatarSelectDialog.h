#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/main/profile/AvatarFromLibraryDialog.h"
#include "tarnwick/main/profile/AvatarImagePicker.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// Lets the player choose an avatar, from the device or from the pictures that come with the game.
class AvatarSelectDialog : public BaseDialog {
    REFLECTED(AvatarSelectDialog, BaseDialog)

  public:
    using BaseDialog::Show;
    using Callback = AvatarImagePicker::Callback;

    /// Calls back once, when the dialog closes: with a picture of 192 × 192 pixels, or with null.
    void Show(Callback callback);
    void Hide() override;
    void Close() override { Finish(nullptr); }

  protected:
    void WhenCreated() override;

  private:
    void OnGalleryButton();
    void OnLibraryButton();
    void OnLibrarySpriteChosen(const AssetRef<Sprite>& sprite);
    void OnLibraryVisibilityChanged(bool shown);
    void Finish(const AssetRef<Texture>& picture);

    /// A sibling of this dialog, not a child: only one of the two is visible at a time.
    Ref<AvatarFromLibraryDialog> _libraryView;
    Ref<Button> _loadFromGallery;
    Ref<Button> _chooseFromLibrary;

    const std::shared_ptr<AvatarImagePicker> _picker = std::make_shared<GalleryAvatarPicker>();
    Callback _callback;
    AssetRef<Texture> _result;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
