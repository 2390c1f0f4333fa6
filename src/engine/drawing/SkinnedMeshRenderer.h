#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine {

/// Shows a mesh that bones move.
class SkinnedMeshRenderer : public Renderer {
    REFLECTED(SkinnedMeshRenderer, Renderer)

  public:
    const AssetRef<Mesh>& GetMesh() const { return _mesh; }
    /// The bones are found anew unless they are set as well.
    void SetMesh(AssetRef<Mesh> mesh);

    /// In the order of the mesh's bone names. Where none were set, they are found by these names: below the
    /// nearest object, from this one upwards, that has them below it.
    const std::vector<Ref<Transform>>& Bones();
    void SetBones(std::vector<Ref<Transform>> bones) { _bones = std::move(bones); }

    Bounds GetBounds() const override;
    void Collect(std::vector<DrawItem>& items, const Material* material) override;

  private:
    void FindBones();

    AssetRef<Mesh> _mesh;
    std::vector<Ref<Transform>> _bones;
    std::vector<Matrix4> _pose;  // of the frame; draw items refer to it
};

}  // namespace Engine
