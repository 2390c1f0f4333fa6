#pragma once

#include <unordered_set>
#include <vector>

#include "engine/drawing/SceneView.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace Engine {

/// Base class of components that show something in the scene while they are enabled on an active object.
class Renderer : public Component {
    REFLECTED(Renderer, Component)

  public:
    Renderer();
    ~Renderer() override;
    /// Returns all renderers, including those of templates and inactive objects.
    static const std::unordered_set<Renderer*>& All();

    /// One for each part of the mesh; the last one is also used for any further parts. Materials are shared:
    /// changing one affects everything that uses it.
    const std::vector<AssetRef<Material>>& Materials() const { return _materials; }
    void SetMaterials(std::vector<AssetRef<Material>> materials) { _materials = std::move(materials); }
    /// Returns the first material, or null.
    AssetRef<Material> GetMaterial() const { return _materials.empty() ? nullptr : _materials[0]; }
    void SetMaterial(AssetRef<Material> material);

    /// Returns the box around what it shows, in world space.
    virtual Bounds GetBounds() const = 0;

    bool CastsShadows() const { return _castsShadows; }
    void SetCastsShadows(bool casts) { _castsShadows = casts; }
    bool ReceivesShadows() const { return _receivesShadows; }
    void SetReceivesShadows(bool receives) { _receivesShadows = receives; }
    /// Stored, but without effect: light comes from the level's own settings.
    bool UsesLightProbes() const { return _usesLightProbes; }
    void SetUsesLightProbes(bool uses) { _usesLightProbes = uses; }
    bool UsesReflectionProbes() const { return _usesReflectionProbes; }
    void SetUsesReflectionProbes(bool uses) { _usesReflectionProbes = uses; }

    /// Adds what has to be drawn in this frame. If a material is given, it replaces all others.
    virtual void Collect(std::vector<DrawItem>& items, const Material* material = nullptr) = 0;

  protected:
    void WhenEnabled() override;
    void WhenDisabled() override;

    /// Adds the items of a mesh, one for each of its parts.
    void AddParts(std::vector<DrawItem>& items, const Mesh& mesh, DrawItem item,
                  const Material* material) const;

  private:
    std::vector<AssetRef<Material>> _materials;
    bool _castsShadows = true;
    bool _receivesShadows = true;
    bool _usesLightProbes = true;
    bool _usesReflectionProbes = true;
};

}  // namespace Engine
