#pragma once

#include <memory>

#include "engine/physics/CollisionMesh.h"

class btManifoldPoint;
struct btCollisionObjectWrapper;

namespace Engine {

/// The surface of a mesh for the physics library, which asks for the triangles near a body.
std::shared_ptr<btCollisionShape> MakeSurfaceBody(std::shared_ptr<const CollisionMesh> mesh,
                                                  const Vector3& scale);

/// The library pushes bodies out of a triangle on either side. A body that has sunk in by more than half
/// would be pushed out behind a floor and stay there: this sends it back to the front. The library calls it
/// with each new contact on a surface.
bool KeepInFront(btManifoldPoint& contact, const btCollisionObjectWrapper* first, int firstPart,
                 int firstIndex, const btCollisionObjectWrapper* second, int secondPart, int secondIndex);

}  // namespace Engine
