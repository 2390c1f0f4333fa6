#pragma once

#include <memory>

#include "engine/drawing/Texture.h"
#include "engine/runtime/Enum.h"

namespace Engine {

/// How light affects a surface.
enum class Shading {
    Lit,    // by the sun and the sky
    Unlit,  // shows its plain colour: signs, lamps, effects
    Rim,    // shows its colour at the outline, fading towards the middle: highlighted players
};
ENUM_NAMES(Shading, Lit, Unlit, Rim)

/// How a surface covers what is behind it.
enum class Blending {
    Opaque,
    Cutout,       // has holes where the texture's alpha is below 0.5
    Transparent,  // mixes its colour in by alpha
    Additive,     // adds light: flashes, tracers
    Multiply,     // darkens: marks and stains
};
ENUM_NAMES(Blending, Opaque, Cutout, Transparent, Additive, Multiply)

/// The look of a surface. Materials are shared: changing one affects everything that uses it.
class Material : public Asset {
    REFLECTED(Material, Asset)

  public:
    Material() = default;
    explicit Material(AssetRef<Texture> texture, Shading shading = Shading::Lit,
                      Blending blending = Blending::Opaque)
        : _texture(std::move(texture)), _shading(shading), _blending(blending) {}

    std::shared_ptr<Material> Copy() const;

    /// If null, plain white takes its place.
    const AssetRef<Texture>& MainTexture() const { return _texture; }
    void SetMainTexture(AssetRef<Texture> texture) { _texture = std::move(texture); }
    /// Multiplied with the texture.
    const Color& GetColor() const { return _color; }
    void SetColor(const Color& color) { _color = color; }
    /// 0 is dull, 1 shows a clear reflection of the sun.
    float Gloss() const { return _gloss; }
    void SetGloss(float gloss) { _gloss = gloss; }

    Shading GetShading() const { return _shading; }
    void SetShading(Shading shading) { _shading = shading; }
    Blending GetBlending() const { return _blending; }
    void SetBlending(Blending blending) { _blending = blending; }
    /// Whether both sides are drawn. Always true unless the blending is Opaque or Cutout.
    bool IsDoubleSided() const { return _isDoubleSided || _blending > Blending::Cutout; }
    void SetDoubleSided(bool isDoubleSided) { _isDoubleSided = isDoubleSided; }
    /// Whether it is visible even behind other objects.
    bool ShowsThroughWalls() const { return _showsThroughWalls; }
    void SetShowsThroughWalls(bool shows) { _showsThroughWalls = shows; }

  protected:
    void WhenLoaded() override;

  private:
    AssetRef<Texture> _texture;
    Color _color = Color::White;
    float _gloss = 0;
    Shading _shading = Shading::Lit;
    Blending _blending = Blending::Opaque;
    bool _isDoubleSided = false;
    bool _showsThroughWalls = false;
};

}  // namespace Engine
