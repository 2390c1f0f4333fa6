#pragma once

#include "engine/drawing/Texture.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// Lets the player choose a picture that is none of the game's.
class AvatarImagePicker {
  public:
    using Callback = Action<const AssetRef<Texture>&>;

    virtual ~AvatarImagePicker() = default;
    /// Calls back with the picture; not at all when the player chooses none.
    virtual void PickImage(Callback callback) = 0;
};

/// Takes it from the pictures on the device.
class GalleryAvatarPicker : public AvatarImagePicker {
  public:
    /// A file that cannot be read raises FileError in the platform's answer; the player is told of one that
    /// is no picture.
    void PickImage(Callback callback) override;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
