#pragma once

#include "engine/drawing/MeshFilter.h"
#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/LodMeshSet.h"
#include "tarnwick/inventory/WeaponId.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Shows a weapon's model in one of two levels of detail, in one piece or in parts that can move. Before
/// Initialize everything but that raises InvalidOperationError.
class WeaponLodGroup : public Component {
    REFLECTED(WeaponLodGroup, Component)

  public:
    static constexpr int FirstPersonLevel = 0;
    static constexpr int ThirdPersonLevel = 1;  // also on the ground

    /// Takes over the model below it, the first time. A copy of a group that has done so needs no model.
    void Initialize(WeaponId id);
    /// An unknown level changes nothing, with an error in the log.
    void SetLevel(int level);
    int Level() const { return _level; }
    void SetVisible(bool isVisible);

    /// In one piece, which costs less.
    void Combine();
    void Separate();
    bool IsCombined() const { return _isCombined; }

    void SetMaterial(const AssetRef<Material>& material);
    /// The video settings allow another level of detail.
    void Rebuild();
    /// The weapon's own first, then one for each part.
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
