#pragma once

#include <span>

#include "engine/drawing/Texture.h"
#include "engine/scene/AssetRef.h"

namespace Vornhelm::Tarnwick {

/// Decodes and resizes pictures, such as avatars. The caller waits until it is done.
class TextureScaler {
  public:
    /// Changes the texture's size, to 1 × 1 at least, and smooths. The rows are divided among the device's
    /// processors.
    static void Scale(Engine::Texture& texture, int newWidth, int newHeight);
    /// The same without smoothing.
    static void ScalePoint(Engine::Texture& texture, int newWidth, int newHeight);

    /// From a PNG or JPEG file. Bytes that are none, or too large a picture, give one white pixel.
    static Engine::AssetRef<Engine::Texture> LoadTexture(std::span<const uint8_t> bytes,
                                                         int largestSide = Engine::LargestPictureSide);

    /// The factor is not held to 0..1.
    static Engine::Color LerpUnclamped(const Engine::Color& a, const Engine::Color& b, float factor);
};

}  // namespace Vornhelm::Tarnwick
