#pragma once

#include <span>

#include "engine/drawing/Texture.h"
#include "engine/scene/AssetRef.h"

namespace Vornhelm::Tarnwick {

/// Decodes and resizes pictures, such as avatars. The caller is blocked until that is done.
class TextureScaler {
  public:
    /// Resizes the texture, to at least 1 × 1, with smoothing. The rows are divided among the device's
    /// processors.
    static void Scale(Engine::Texture& texture, int newWidth, int newHeight);
    /// The same without smoothing.
    static void ScalePoint(Engine::Texture& texture, int newWidth, int newHeight);

    /// Loads a PNG or JPEG file. Bytes that are not a picture, or a picture that is too large, give one white
    /// pixel.
    static Engine::AssetRef<Engine::Texture> LoadTexture(std::span<const uint8_t> bytes,
                                                         int largestSide = Engine::LargestPictureSide);

    /// The factor may be outside 0 to 1.
    static Engine::Color LerpUnclamped(const Engine::Color& a, const Engine::Color& b, float factor);
};

}  // namespace Vornhelm::Tarnwick
