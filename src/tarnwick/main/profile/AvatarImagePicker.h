#pragma once

#include "engine/drawing/Texture.h"
#include "engine/system/PlatformServices.h"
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

/// Takes it from the photo library of an iPhone.
class PhotoLibraryAvatarPicker : public AvatarImagePicker {
  public:
    PhotoLibraryAvatarPicker();
    ~PhotoLibraryAvatarPicker() override;
    PhotoLibraryAvatarPicker(const PhotoLibraryAvatarPicker&) = delete;
    PhotoLibraryAvatarPicker& operator=(const PhotoLibraryAvatarPicker&) = delete;

    bool IsAvailable() const override;
    /// ArgumentNullError without a callback. A failure is told to the player.
    void PickImage(Callback callback) override;

  private:
    using Picked = Action<const Bytes&, const std::optional<PhotoLibrary::Failure>&>;

    const std::shared_ptr<PhotoLibrary> _library = PlatformServices::Current().photoLibrary;
    Picked _picked;
    Callback _callback;  // while the player chooses
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
