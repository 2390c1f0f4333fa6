#pragma once

#include <memory>

#include "engine/physics/CollisionMesh.h"

class btManifoldPoint;
struct btCollisionObjectWrapper;

namespace Engine {

/// Returns the surface of a mesh for the physics library, which queries the triangles near a body.
std::shared_ptr<btCollisionShape> MakeSurfaceBody(std::shared_ptr<const CollisionMesh> mesh,
                                                  const Vector3& scale);

/// Called by the library for each contact on a static surface. The library pushes bodies out of either side
/// of a triangle, so a body that has sunk in by more than half would end up behind a floor and stay there.
/// This pushes it back to the front.
bool KeepInFront(btManifoldPoint& contact, const btCollisionObjectWrapper* first, int firstPart,
                 int firstIndex, const btCollisionObjectWrapper* second, int secondPart, int secondIndex);

}  // namespace Engine
