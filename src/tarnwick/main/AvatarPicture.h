#pragma once

#include <memory>

#include "engine/canvas/Image.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main {

/// Shows a player's avatar in an image. The image has its original texture for players without an avatar, and
/// while an avatar is loading. An avatar that arrives after another player was shown is dropped.
class AvatarPicture {
  public:
    /// Call this once, while the image still has its original texture.
    void SetImage(const Ref<RawImage>& image);
    void Show(const Brannic::BackendPlayer& player);

  private:
    static Task<> LoadAsync(Ref<RawImage> image, AssetRef<Texture> defaultTexture, std::string avatarId,
                            std::shared_ptr<const int> latest, int number);

    Ref<RawImage> _image;
    AssetRef<Texture> _defaultTexture;
    std::shared_ptr<int> _requests = std::make_shared<int>(0);  // the latest one's number
};

}  // namespace Vornhelm::Tarnwick::Main
