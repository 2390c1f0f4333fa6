#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Holds the mesh that the MeshRenderer on the same object shows.
class MeshFilter : public Component {
    REFLECTED(MeshFilter, Component)

  public:
    const AssetRef<Mesh>& GetMesh() const { return _mesh; }
    void SetMesh(AssetRef<Mesh> mesh) { _mesh = std::move(mesh); }

  private:
    AssetRef<Mesh> _mesh;
};

}  // namespace Engine
