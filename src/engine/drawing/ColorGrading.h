#pragma once

#include "engine/drawing/SceneView.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Changes the colours of everything that the camera on its object shows, using a look-up table. Works
/// only on a camera that draws the sky. GradingTables describes the format of the table.
class ColorGrading : public Component {
    REFLECTED(ColorGrading, Component)

  public:
    const AssetRef<Texture>& LookUpTexture() const { return _lookUpTexture; }
    void SetLookUpTexture(AssetRef<Texture> texture) { _lookUpTexture = std::move(texture); }
    /// The table to blend to, or null for the unchanged colours.
    const AssetRef<Texture>& BlendLookUpTexture() const { return _blendLookUpTexture; }
    void SetBlendLookUpTexture(AssetRef<Texture> texture) { _blendLookUpTexture = std::move(texture); }
    /// At 0, the look-up texture applies in full; at 1, not at all.
    float BlendAmount() const { return _blendAmount; }
    void SetBlendAmount(float amount) { _blendAmount = amount; }

    GradingTables Tables() const { return {_lookUpTexture.Get(), _blendLookUpTexture.Get(), _blendAmount}; }

  private:
    AssetRef<Texture> _lookUpTexture;
    AssetRef<Texture> _blendLookUpTexture;
    float _blendAmount = 0;
};

}  // namespace Engine
