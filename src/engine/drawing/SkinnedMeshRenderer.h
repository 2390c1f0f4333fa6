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

    /// A simpler mesh on the same bones that throws the shadow: its edge hardly tells them apart. Models
    /// whose levels of detail are called Lod0, Lod1 and so on come with the last one. Without any, the mesh
    /// itself does.
    const AssetRef<Mesh>& ShadowMesh() const { return _shadowMesh; }
    void SetShadowMesh(AssetRef<Mesh> mesh) { _shadowMesh = std::move(mesh); }

    /// In the order of the mesh's bone names. Where none were set, they are found by these names: below the
    /// nearest object, from this one upwards, that has them below it.
    const std::vector<Ref<Transform>>& Bones();
    void SetBones(std::vector<Ref<Transform>> bones) { _bones = std::move(bones); }

    Bounds GetBounds() const override;
    void Collect(std::vector<DrawItem>& items, const Material* material) override;

  private:
    void FindBones();

    AssetRef<Mesh> _mesh, _shadowMesh;
    std::vector<Ref<Transform>> _bones;
    std::vector<Matrix4> _pose;  // of the frame; draw items refer to it
};

}  // namespace Engine
