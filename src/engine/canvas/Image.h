#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/drawing/Sprite.h"

namespace Engine {

/// A sprite, stretched to the rectangle; if it has a border, its edges are not stretched, unless only a part
/// of the image is visible. Without a sprite, shows the plain colour.
class Image : public Graphic {
    REFLECTED(Image, Graphic)

  public:
    const AssetRef<Sprite>& GetSprite() const { return _sprite; }
    void SetSprite(const AssetRef<Sprite>& sprite);
    /// Resizes the rectangle to the sprite's own size, with one canvas unit per pixel.
    void FitSprite();

    /// How much of the image is visible, 0 to 1: for progress bars, health and cool-downs.
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount);

  protected:
    void Fill(PaintList& list, const Rect& rectangle, const Color& color) override;
    Engine::Fill FillState() const { return {_fillMethod, _fillOrigin, _isClockwise, _fillAmount}; }

  private:
    AssetRef<Sprite> _sprite;
    float _fillAmount = 1;
    FillMethod _fillMethod = FillMethod::Horizontal;
    int _fillOrigin = 0;
    bool _isClockwise = true;
};

/// A rounded rectangle with an outline and a shadow, for panels, buttons and fields. Its corners are rounded
/// even if it shows a sprite, unless the sprite has a border.
class Panel : public Image {
    REFLECTED(Panel, Image)

  public:
    const Color& LineColor() const { return _lineColor; }
    void SetLineColor(const Color& color);

  protected:
    void Fill(PaintList& list, const Rect& rectangle, const Color& color) override;

  private:
    float _radius = 16;  // canvas units
    float _lineWidth = 0;
    Color _lineColor = Color::White;
    float _shadow = 0;  // how far it extends
    Color _shadowColor{0, 0, 0, 0.45f};
};

/// A texture that is shown without a sprite, for example one that is created while the game runs.
class RawImage : public Graphic {
    REFLECTED(RawImage, Graphic)

  public:
    const AssetRef<Texture>& GetTexture() const { return _texture; }
    void SetTexture(const AssetRef<Texture>& texture);

    /// The visible part of the texture, in texture coordinates.
    const Rect& Part() const { return _part; }
    void SetPart(const Rect& part);

  protected:
    void Fill(PaintList& list, const Rect& rectangle, const Color& color) override;

  private:
    AssetRef<Texture> _texture;
    float _radius = 0;     // of its corners
    bool _slides = false;  // shows a different part each frame, which may be beyond the texture's edges
    Rect _part{0, 0, 1, 1};
};

}  // namespace Engine
