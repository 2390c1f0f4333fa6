#include "engine/drawing/Sprite.h"

#include "engine/runtime/Error.h"
#include "engine/scene/Assets.h"

namespace Engine {

FIELDS(Sprite, _texture, _rectangle, _pivot, _border)

Sprite::Sprite(std::shared_ptr<Texture> texture, const Rect& rectangle, Vector2 pivot,
               const SpriteBorder& border)
    : _texture(std::move(texture)),
      _rectangle{rectangle.x, rectangle.y, rectangle.width, rectangle.height},
      _pivot(pivot),
      _border{border.left, border.bottom, border.right, border.top} {
    if (!_texture) throw ArgumentNullError("a sprite needs a texture");
    const auto width = static_cast<float>(_texture->Width()), height = static_cast<float>(_texture->Height());
    if (!(rectangle.x >= 0 && rectangle.y >= 0 && rectangle.width > 0 && rectangle.height > 0 &&
          rectangle.x + rectangle.width <= width && rectangle.y + rectangle.height <= height)) {
        throw ArgumentError("the rectangle of a sprite is empty or outside its texture");
    }
}

Sprite::Sprite(std::shared_ptr<Texture> texture) : _texture(std::move(texture)) {
    if (!_texture) throw ArgumentNullError("a sprite needs a texture");
    WhenLoaded();
}

void Sprite::WhenLoaded() {
    if (!_texture && !Path().empty()) _texture = Assets::Load<Texture>(Path());  // it was read from a picture
    if (!_texture) throw ArgumentError("the sprite " + Name() + " has no _texture");
    if (_rectangle == Vector4{}) {
        _rectangle = {0, 0, static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())};
    }
}

std::array<Vector2, 4> Sprite::TextureCoordinates() const {
    const auto width = static_cast<float>(_texture->Width()), height = static_cast<float>(_texture->Height());
    const float left = _rectangle.x / width, right = (_rectangle.x + _rectangle.z) / width;
    const float bottom = _rectangle.y / height, top = (_rectangle.y + _rectangle.w) / height;
    return {Vector2{left, top}, {right, top}, {left, bottom}, {right, bottom}};
}

}  // namespace Engine
