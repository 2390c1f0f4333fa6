#pragma once

#include "engine/drawing/MeshFilter.h"
#include "engine/drawing/Renderer.h"

namespace Engine {

/// Shows the mesh of the MeshFilter on its object.
class MeshRenderer : public Renderer {
    REFLECTED(MeshRenderer, Renderer)

  public:
    Bounds GetBounds() const override;
    void Collect(std::vector<DrawItem>& items, const Material* material) override;

  private:
    const Mesh* ShownMesh() const;
    mutable Ref<MeshFilter> _filter;
};

}  // namespace Engine
