#pragma once

#include <array>
#include <memory>

#include "engine/drawing/Texture.h"
#include "engine/math/Rect.h"

namespace Engine {

/// How much of each edge of a sprite keeps its size when the image is stretched, in pixels of the texture.
struct SpriteBorder {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool IsEmpty() const { return left <= 0 && bottom <= 0 && right <= 0 && top <= 0; }
};

/// A rectangle of a texture, drawn as an image or as a mark on a surface.
class Sprite {
  public:
    /// The rectangle is in pixels from the bottom left; the pivot in parts of it.
    Sprite(std::shared_ptr<Texture> texture, const Rect& rectangle, Vector2 pivot = {0.5f, 0.5f},
           const SpriteBorder& border = {});
    /// The whole texture.
    explicit Sprite(std::shared_ptr<Texture> texture);

    const std::shared_ptr<Texture>& GetTexture() const { return _texture; }
    const Rect& Rectangle() const { return _rectangle; }
    Vector2 Pivot() const { return _pivot; }
    const SpriteBorder& GetBorder() const { return _border; }

    /// In order: top left, top right, bottom left, bottom right.
    std::array<Vector2, 4> TextureCoordinates() const;

  private:
    std::shared_ptr<Texture> _texture;
    Rect _rectangle;
    Vector2 _pivot;
    SpriteBorder _border;
};

}  // namespace Engine
