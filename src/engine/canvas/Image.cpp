#include "engine/canvas/Image.h"

#include <algorithm>

namespace Engine {

FIELDS(Image, _sprite, _fillAmount, _fillMethod, _fillOrigin, _isClockwise)
FIELDS(Panel, _radius, _lineWidth, _lineColor, _shadow, _shadowColor)
FIELDS(RawImage, _texture, _radius, _slides)

// --- Image ---

void Image::SetSprite(const AssetRef<Sprite>& sprite) {
    if (sprite == _sprite) return;
    _sprite = sprite;
    MarkChanged();
}

void Image::FitSprite() {
    if (_sprite) RectangleOf(*this).SetSize(_sprite->Rectangle().Size());
}

void Image::SetFillAmount(float amount) {
    amount = Clamp01(amount);
    if (amount == _fillAmount) return;
    _fillAmount = amount;
    MarkChanged();
}

void Image::Fill(PaintList& list, const Rect& rectangle, const Color& color) {
    if (_fillAmount >= 1) {
        if (_sprite) {
            list.AddImage(*_sprite, rectangle, color);
        } else {
            list.AddRectangle(rectangle, color);
        }
        return;
    }
    static const Sprite white(std::make_shared<Texture>());
    list.AddPartialImage(_sprite ? *_sprite : white, rectangle, color, FillState());
}

// --- Panel ---

void Panel::SetLineColor(const Color& color) {
    if (color == _lineColor) return;
    _lineColor = color;
    MarkChanged();
}

void Panel::Fill(PaintList& list, const Rect& rectangle, const Color& color) {
    Rect shown = rectangle;
    if (const Engine::Fill fill = FillState(); fill.amount < 1) {
        // Keep the bar's round ends while it grows.
        if (fill.amount <= 0) return;
        const float least = std::min({2 * _radius, rectangle.width, rectangle.height});
        if (fill.method == FillMethod::Vertical) {
            shown.height = std::max(least, rectangle.height * fill.amount);
            if (fill.origin != 0) shown.y += rectangle.height - shown.height;
        } else {
            shown.width = std::max(least, rectangle.width * fill.amount);
            if (fill.origin != 0) shown.x += rectangle.width - shown.width;
        }
    }
    if (_shadow > 0) {
        const Rect below{shown.x, shown.y - _shadow / 3, shown.width, shown.height};
        list.AddRoundedRectangle(below, _radius, _shadowColor.WithAlpha(_shadowColor.a * color.a), 0,
                                 _shadow);
    }
    if (const AssetRef<Sprite>& sprite = GetSprite(); sprite && !sprite->GetBorder().IsEmpty()) {
        list.AddImage(*sprite, shown, color);
    } else if (sprite) {
        const Texture& texture = *sprite->GetTexture();
        const Vector2 size{float(texture.Width()), float(texture.Height())};
        const Rect part = sprite->Rectangle();
        list.AddTexture(sprite->GetTexture(), shown, color,
                        {part.x / size.x, part.y / size.y, part.width / size.x, part.height / size.y},
                        _radius);
    } else if (color.a > 0) {
        // End the fill below the outline; otherwise its colour would be visible around it.
        const float inset = _lineColor.a >= 1 ? _lineWidth / 2 : 0;
        list.AddRoundedRectangle(
            {shown.x + inset, shown.y + inset, shown.width - 2 * inset, shown.height - 2 * inset},
            std::max(0.0f, _radius - inset), color);
    }
    if (_lineWidth > 0) list.AddRoundedRectangle(shown, _radius, _lineColor * Tint(), _lineWidth);
}

// --- RawImage ---

void RawImage::SetTexture(const AssetRef<Texture>& texture) {
    if (texture == _texture) return;
    _texture = texture;
    MarkChanged();
}
void RawImage::SetPart(const Rect& part) {
    if (part == _part) return;
    _part = part;
    MarkChanged();
}
void RawImage::Fill(PaintList& list, const Rect& rectangle, const Color& color) {
    list.AddTexture(_texture.Shared(), rectangle, color, _part, _radius, _slides);
}

}  // namespace Engine
