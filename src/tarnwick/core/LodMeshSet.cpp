#include "tarnwick/core/LodMeshSet.h"

namespace Vornhelm::Tarnwick {

FIELDS(LodMeshSet, MainMesh, ChildMeshes, AlternateMesh)
FIELDS(LodMeshSetHolder, MeshSet)

}  // namespace Vornhelm::Tarnwick
