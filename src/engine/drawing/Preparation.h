#pragma once

#include <set>

#include "engine/drawing/Renderer.h"
#include "engine/scene/Routine.h"

namespace Engine {

class SceneRenderer;

/// Prepares everything in memory for drawing, a little in each frame: what objects and templates show,
/// including inactive ones, and the materials and meshes that they may get later.
class Preparation : public Operation {
  public:
    Preparation();

    bool IsDone() const override { return _next >= StepCount(); }
    float Progress() const override;

    /// Continues for about this many milliseconds. Without a renderer, there is nothing to do and it
    /// completes immediately.
    void Continue(SceneRenderer* renderer, double milliseconds);

  private:
    size_t StepCount() const { return _shown.size() + _materials.size() + _meshes.size() + 1; }
    void RunStep(SceneRenderer& renderer, size_t step);
    void PrepareShown(SceneRenderer& renderer, Renderer& shown);

    std::vector<Ref<Renderer>> _shown;
    std::vector<AssetRef<Material>> _materials;
    std::vector<AssetRef<Mesh>> _meshes;
    size_t _next = 0;
    std::set<std::pair<const void*, const void*>> _done;  // by mesh and material: pools hold many copies
};

}  // namespace Engine
