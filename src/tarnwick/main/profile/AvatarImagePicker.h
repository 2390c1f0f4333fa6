#pragma once

#include "engine/drawing/Texture.h"
#include "engine/system/PlatformServices.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// Lets the player choose a picture that does not come with the game.
class AvatarImagePicker {
  public:
    using Callback = Action<const AssetRef<Texture>&>;

    virtual ~AvatarImagePicker() = default;
    /// Whether this is possible on this device.
    virtual bool IsAvailable() const = 0;
    /// Calls back with the picture, or not at all if the player chooses none or it cannot be read.
    virtual void PickImage(Callback callback) = 0;
};

/// Offers the pictures on the device.
class GalleryAvatarPicker : public AvatarImagePicker {
  public:
    bool IsAvailable() const override;
    /// Tells the player if the chosen file is not a picture.
    void PickImage(Callback callback) override;
};

/// Offers an iPhone's photo library.
class PhotoLibraryAvatarPicker : public AvatarImagePicker {
  public:
    PhotoLibraryAvatarPicker();
    ~PhotoLibraryAvatarPicker() override;
    PhotoLibraryAvatarPicker(const PhotoLibraryAvatarPicker&) = delete;
    PhotoLibraryAvatarPicker& operator=(const PhotoLibraryAvatarPicker&) = delete;

    bool IsAvailable() const override;
    /// Throws ArgumentNullError if there is no callback. Tells the player about a failure.
    void PickImage(Callback callback) override;

  private:
    using Picked = Action<const Bytes&, const std::optional<PhotoLibrary::Failure>&>;

    const std::shared_ptr<PhotoLibrary> _library = PlatformServices::Current().photoLibrary;
    Picked _picked;
    Callback _callback;  // while the player chooses
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
