#pragma once

#include <memory>

#include "engine/canvas/Image.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main {

/// Shows a player's own picture in an image, and the image's first one for players without any and until
/// theirs has come. A picture that comes after another player was shown is dropped.
class AvatarPicture {
  public:
    /// Call it once, while the image still shows what its screen gave it.
    void SetImage(const Ref<RawImage>& image);
    void Show(const Brannic::BackendPlayer& player);

  private:
    static Task<> LoadAsync(Ref<RawImage> image, AssetRef<Texture> nobody, std::string avatarId,
                            std::shared_ptr<const int> latest, int number);

    Ref<RawImage> _image;
    AssetRef<Texture> _nobody;
    std::shared_ptr<int> _requests = std::make_shared<int>(0);  // counts them
};

}  // namespace Vornhelm::Tarnwick::Main
