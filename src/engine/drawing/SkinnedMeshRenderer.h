#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine {

/// Shows a mesh that is moved by bones.
class SkinnedMeshRenderer : public Renderer {
    REFLECTED(SkinnedMeshRenderer, Renderer)

  public:
    const AssetRef<Mesh>& GetMesh() const { return _mesh; }
    /// If the new mesh has different bones, the shadow mesh is removed, and the bones are looked up again
    /// unless SetBones is called afterwards.
    void SetMesh(AssetRef<Mesh> mesh);

    /// A simpler mesh on the same bones that casts the shadow, which hardly looks different. Models whose
    /// levels of detail are called Lod0, Lod1 and so on use the simplest one. If null, the mesh itself casts
    /// the shadow.
    const AssetRef<Mesh>& ShadowMesh() const { return _shadowMesh; }
    void SetShadowMesh(AssetRef<Mesh> mesh) { _shadowMesh = std::move(mesh); }

    /// In the order of the mesh's bone names. If none were set, they are looked up by these names, below this
    /// object or else below its nearest ancestor that has them.
    const std::vector<Ref<Transform>>& Bones();
    void SetBones(std::vector<Ref<Transform>> bones) { _bones = std::move(bones); }

    Bounds GetBounds() const override;
    void Collect(std::vector<DrawItem>& items, const Material* material) override;

  private:
    void FindBones();

    AssetRef<Mesh> _mesh, _shadowMesh;
    std::vector<Ref<Transform>> _bones;
    std::vector<Matrix4> _pose;  // of the current frame; draw items refer to it
};

}  // namespace Engine
