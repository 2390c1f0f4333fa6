#pragma once

#include "engine/drawing/MeshFilter.h"
#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/LodMeshSet.h"
#include "tarnwick/inventory/WeaponId.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Shows a weapon's model in one of two levels of detail, either in one piece or as separate, movable parts.
/// Changing anything before Initialize throws InvalidOperationError.
class WeaponLodGroup : public Component {
    REFLECTED(WeaponLodGroup, Component)

  public:
    static constexpr int FirstPersonLevel = 0;
    static constexpr int ThirdPersonLevel = 1;  // including weapons on the ground

    /// On the first call, takes over the model, which has to be the only child. Copies of an initialised
    /// group need no model.
    void Initialize(WeaponId id);
    /// Logs an error and changes nothing if the level is unknown.
    void SetLevel(int level);
    int Level() const { return _level; }
    void SetVisible(bool isVisible);

    /// Shows the model in one piece, which costs less.
    void Combine();
    void Separate();
    bool IsCombined() const { return _isCombined; }

    void SetMaterial(const AssetRef<Material>& material);
    /// Called when the model quality in the video settings has changed.
    void Rebuild();
    /// The weapon's own renderer first, then one for each part.
    const std::vector<Ref<MeshRenderer>>& Renderers() const { return _meshRenderers; }

  private:
    void AdoptModel(const Ref<Transform>& model);
    void BuildLevels();
    LodMeshSet LoadMeshSet(int level) const;
    void ApplyLevel();
    void ShowParts(bool areShown);
    void CheckInitialized() const;

    std::vector<LodMeshSetHolder> _weaponLayers;  // by level
    bool _initialized = false;
    std::vector<Ref<MeshFilter>> _activeLodChildren;
    Ref<MeshFilter> _activeLod;
    std::vector<Ref<MeshRenderer>> _meshRenderers;
    WeaponId _weaponId{};
    bool _isCombined = false;
    int _level = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory
