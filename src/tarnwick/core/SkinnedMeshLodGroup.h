#pragma once

#include "engine/drawing/SkinnedMeshRenderer.h"
#include "tarnwick/core/LodGroup.h"

namespace Vornhelm::Tarnwick {

/// The levels of detail of a character, each an object with its own renderer. Only the current level is
/// attached to the character; the others are in the trash.
class SkinnedMeshLodGroup : public LodGroup {
    REFLECTED(SkinnedMeshLodGroup, LodGroup)

  public:
    /// Shows or hides the current level and those that are selected later.
    void SetVisible(bool isVisible);

    const Ref<SkinnedMeshRenderer>& CurrentRenderer() const;
    /// The renderers of all levels, so that each can be given the same material.
    const std::vector<Ref<SkinnedMeshRenderer>>& Renderers() const { return _skinnedMeshRenderers; }

  protected:
    void WhenCreated() override;
    void SwitchToLevel(int level) override;
    void StoreLevel(int level) override;

  private:
    std::vector<Ref<Transform>> _skinnedMeshLods;
    std::vector<Ref<SkinnedMeshRenderer>> _skinnedMeshRenderers;
    bool _visible = true;
};

}  // namespace Vornhelm::Tarnwick
