#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/ui/BaseDialog.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// Offers the pictures that come with the game.
class AvatarFromLibraryDialog : public BaseDialog {
    REFLECTED(AvatarFromLibraryDialog, BaseDialog)

  public:
    using BaseDialog::Show;
    using Callback = Action<const AssetRef<Sprite>&>;

    /// Calls back with the chosen picture, and with none whenever the dialog has closed: after a choice as
    /// well.
    void Show(Callback callback);
    void Hide() override;

  protected:
    void WhenCreated() override;

  private:
    void OnAvatarButton(const Ref<Image>& image);

    /// Each button below it stands for the picture that it shows.
    Ref<SceneObject> _avatarsContainer;
    Callback _callback;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
