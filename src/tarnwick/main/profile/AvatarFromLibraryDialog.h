#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/ui/BaseDialog.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// The dialog with the pictures that come with the game.
class AvatarFromLibraryDialog : public BaseDialog {
    REFLECTED(AvatarFromLibraryDialog, BaseDialog)

  public:
    using BaseDialog::Show;
    using Callback = Action<const AssetRef<Sprite>&>;

    /// Calls back with the chosen picture, and with null whenever the dialog has closed, even after a choice.
    void Show(Callback callback);
    void Hide() override;

  protected:
    void WhenCreated() override;

  private:
    void OnAvatarButton(const Ref<Image>& image);

    /// Each button in it offers the picture that it shows.
    Ref<SceneObject> _avatarsContainer;
    Callback _callback;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
