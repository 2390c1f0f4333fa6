#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Sprite.h"
#include "tarnwick/core/Engine.h"

namespace Engine {
class Material;
}

namespace Vornhelm::Tarnwick::Effects {

/// Decals on walls. All of them are in one mesh, so they cost one draw call. When the mesh is full, each new
/// decal replaces the oldest.
class SimpleDecalsDrawer : public Component {
    REFLECTED(SimpleDecalsDrawer, Component)

  public:
    using Decals = std::vector<AssetRef<Sprite>>;

    /// All decals must be on the material's texture. Throws ArgumentError if there are none.
    static Ref<SimpleDecalsDrawer> Create(const AssetRef<Material>& material, Decals decals,
                                          int maxDecalsCount);
    void DrawDecal(const Vector3& point, const Vector3& normal, const Vector2& size, int decalIndex);
    void Clear();

  private:
    void WriteMesh();

    Decals _decals;
    AssetRef<Mesh> _mesh;
    std::vector<Vector3> _vertices, _normals;
    std::vector<Vector2> _uvs;
    size_t _next = 0;  // the first vertex of the next decal
};

}  // namespace Vornhelm::Tarnwick::Effects
