#pragma once

#include "engine/drawing/Texture.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// Lets the player choose a picture that is none of the game's.
class AvatarImagePicker {
  public:
    using Callback = Action<const AssetRef<Texture>&>;

    virtual ~AvatarImagePicker() = default;
    /// Whether this device has such pictures.
    virtual bool IsAvailable() const = 0;
    /// Calls back with the picture; not at all when the player chooses none.
    virtual void PickImage(Callback callback) = 0;
};

/// Takes it from the pictures on the device.
class GalleryAvatarPicker : public AvatarImagePicker {
  public:
    bool IsAvailable() const override;
    /// The player is told when the file that he has chosen is no picture.
    void PickImage(Callback callback) override;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
