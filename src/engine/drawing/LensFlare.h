#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine {

/// The look of a lens flare: how the light of a lamp spreads in the eye.
class Flare : public Asset {
    REFLECTED(Flare, Asset)

  public:
    const AssetRef<Texture>& GetTexture() const { return _texture; }
    const Color& GetColor() const { return _color; }
    /// The fraction of the image's height that it covers at a brightness of 1, at any distance.
    float Size() const { return _size; }

  private:
    AssetRef<Texture> _texture;
    Color _color = Color::White;
    float _size = 0.2f;
};

/// A glare that is visible to anyone who can see its source.
class LensFlare : public Renderer {
    REFLECTED(LensFlare, Renderer)

  public:
    const AssetRef<Flare>& GetFlare() const { return _flare; }
    void SetFlare(AssetRef<Flare> flare) { _flare = std::move(flare); }
    /// 0 hides it.
    float Brightness() const { return _brightness; }
    void SetBrightness(float brightness) { _brightness = brightness; }

    Bounds GetBounds() const override;
    void Collect(std::vector<DrawItem>& items, const Material* material) override;

  private:
    AssetRef<Flare> _flare;
    float _brightness = 1;
    AssetRef<Material> _look;
    AssetRef<Mesh> _mesh;
};

}  // namespace Engine
