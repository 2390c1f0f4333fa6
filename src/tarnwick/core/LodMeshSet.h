#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/scene/Type.h"

namespace Vornhelm::Tarnwick {

/// The meshes of a weapon in one level of detail.
struct LodMeshSet {
    RECORD(LodMeshSet)
    Engine::AssetRef<Engine::Mesh> MainMesh;
    std::vector<Engine::AssetRef<Engine::Mesh>> ChildMeshes;  // in the order of the main object's children
    /// One mesh that replaces all others.
    Engine::AssetRef<Engine::Mesh> AlternateMesh;
};

/// An element of WeaponLodGroup's list of levels.
struct LodMeshSetHolder {
    RECORD(LodMeshSetHolder)
    LodMeshSet MeshSet;
};

}  // namespace Vornhelm::Tarnwick
