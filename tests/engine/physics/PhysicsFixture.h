#pragma once

#include "../scene/WorldFixture.h"
#include "engine/drawing/MeshFilter.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"

namespace Engine {

inline void ExpectNear(const Vector3& actual, const Vector3& expected, float tolerance = 0.0001f) {
    EXPECT_LE(Vector3::Distance(actual, expected), tolerance) << actual << " instead of " << expected;
}

/// A world in which things can be set up in one line. Objects in layer 0 collide with each other.
class PhysicsTest : public WorldTest {
  protected:
    PhysicsTest() { Layers::SetCanCollide(0, 0, true); }

    static Ref<SceneObject> Put(std::string name, const Vector3& position, int layer = 0) {
        const Ref<SceneObject> object = SceneObject::Create(std::move(name));
        object->GetTransform()->SetPosition(position);
        object->SetLayer(layer);
        return object;
    }
    static Ref<BoxCollider> PutBox(const Vector3& position, const Vector3& size, int layer = 0) {
        const Ref<BoxCollider> box = Put("Box", position, layer)->AddComponent<BoxCollider>();
        box->SetSize(size);
        return box;
    }
    static AssetRef<Mesh> MakeMesh(std::vector<Vector3> vertices, std::vector<uint32_t> triangles) {
        const auto mesh = MakeAsset<Mesh>();
        mesh->SetVertices(std::move(vertices));
        mesh->SetTriangles(std::move(triangles));
        return mesh;
    }
    /// Adds a flat square that faces up.
    static Ref<MeshCollider> PutFloor(const Vector3& position, float size) {
        const Ref<MeshCollider> floor = Put("Floor", position)->AddComponent<MeshCollider>();
        const float half = size / 2;
        floor->SetMesh(MakeMesh({{-half, 0, -half}, {-half, 0, half}, {half, 0, half}, {half, 0, -half}},
                                {0, 1, 2, 0, 2, 3}));
        return floor;
    }
    /// Gives the collider the mesh of a cube with edges of length 1.
    static void SetCube(const Ref<MeshCollider>& collider) {
        std::vector<Vector3> corners;
        for (int i = 0; i < 8; i++) {
            corners.push_back({i & 1 ? .5f : -.5f, i & 2 ? .5f : -.5f, i & 4 ? .5f : -.5f});
        }
        collider->SetMesh(MakeMesh(corners, {0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5, 0, 1, 5, 0, 5, 4,
                                             2, 6, 7, 2, 7, 3, 0, 2, 3, 0, 3, 1, 4, 5, 7, 4, 7, 6}));
    }
};

}  // namespace Engine
