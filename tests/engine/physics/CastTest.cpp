#include "PhysicsFixture.h"
#include "engine/math/Random.h"
#include "engine/physics/CollisionMesh.h"

namespace Engine {
namespace {

using CastTest = PhysicsTest;

/// A box, and a capsule along each axis. All extend half a metre from their object's origin along the axes.
std::vector<std::pair<std::string, std::function<Ref<Collider>(const Ref<SceneObject>&)>>> Solids() {
    const auto capsule = [](int axis) {
        return [axis](const Ref<SceneObject>& object) -> Ref<Collider> {
            const auto collider = object->AddComponent<CapsuleCollider>();
            collider->SetRadius(0.5f);
            collider->SetDirection(axis);
            return collider;
        };
    };
    return {
        {"box",
         [](const auto& object) -> Ref<Collider> { return object->template AddComponent<BoxCollider>(); }},
        {"capsule along x", capsule(0)},
        {"capsule along y", capsule(1)},
        {"capsule along z", capsule(2)}};
}

TEST_F(CastTest, HitsTheNearestBoxOrCapsule) {
    for (const auto& [name, add] : Solids()) {
        SCOPED_TRACE(name);
        const Ref<SceneObject> near = Put("Near", {0, 0, 5}), far = Put("Far", {0, 0, 8});
        add(far);
        const Ref<Collider> collider = add(near);
        const auto hit = Physics::Raycast({0.1f, 0.1f, 0}, {0, 0, 3}, 20);
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->collider, collider);
        EXPECT_NEAR(hit->distance, 4.5f, 0.05f);
        ExpectNear(hit->point, {0.1f, 0.1f, hit->distance});
        EXPECT_LT(hit->normal.z, -0.9f);
        EXPECT_NEAR(hit->normal.Length(), 1, 0.0001f);

        EXPECT_FALSE(Physics::Raycast({0.1f, 0.1f, 0}, Vector3::Forward, 4));
        EXPECT_FALSE(Physics::Raycast({0, 0.8f, 0}, Vector3::Forward, 20));
        EXPECT_EQ(Physics::Linecast({0, 0, 20}, {0, 0, 6})->collider->GetObject(), far);
        Destroy(near);
        Destroy(far);
        Frame();
    }
}

TEST_F(CastTest, FollowsRotationAndScale) {
    // A beam, 4 m long and 0.2 m thick, that stands upright on the right.
    const Ref<SceneObject> parent = Put("Parent", {3, 0, 0});
    parent->GetTransform()->SetEulerAngles({0, 0, 90});
    const Ref<SceneObject> beam = SceneObject::Create("Beam", parent->GetTransform());
    beam->GetTransform()->SetLocalScale({4, 0.2f, 0.2f});
    const auto check = [&] {
        const auto hit = Physics::Raycast({0, 1.9f, 0}, Vector3::Right, 10);
        ASSERT_TRUE(hit);
        ExpectNear(hit->point, {2.9f, 1.9f, 0});
        ExpectNear(hit->normal, Vector3::Left);
        EXPECT_FALSE(Physics::Raycast({0, 2.1f, 0}, Vector3::Right, 10));
        ExpectNear(hit->collider->WorldBounds().Size(), {0.2f, 4, 0.2f}, 0.02f);
    };
    const Ref<BoxCollider> box = beam->AddComponent<BoxCollider>();
    check();
    DestroyNow(box);
    const Ref<MeshCollider> mesh = beam->AddComponent<MeshCollider>();
    SetCube(mesh);
    check();
    mesh->SetConvex(true);
    check();
    // Its faces point outwards even when it is mirrored.
    beam->GetTransform()->SetLocalScale({-4, 0.2f, 0.2f});
    check();
    mesh->SetConvex(false);
    check();
}

TEST_F(CastTest, HitsNothingWithoutALengthOrDirection) {
    PutBox({0, 0, 5}, {1, 1, 1});
    EXPECT_FALSE(Physics::Raycast({}, Vector3::Forward, 0));
    EXPECT_FALSE(Physics::Raycast({}, Vector3::Forward, -10));
    EXPECT_FALSE(Physics::Raycast({}, {}, 10));
    EXPECT_FALSE(Physics::Raycast({}, {0, 0, NAN}, 10));
    EXPECT_FALSE(Physics::Linecast({1, 2, 3}, {1, 2, 3}));
    EXPECT_TRUE(Physics::Raycast({}, Vector3::Forward, INFINITY));
}

TEST_F(CastTest, IgnoresCollidersThatContainItsStart) {
    for (const auto& [name, add] : Solids()) {
        SCOPED_TRACE(name);
        const Ref<SceneObject> object = Put("Around", {0, 0, 0});
        const Ref<Collider> around = add(object);
        const Ref<Collider> behind = PutBox({0, 0, 3}, {1, 1, 1});
        EXPECT_EQ(Physics::Raycast({0, 0, -0.4f}, Vector3::Forward, 10)->collider, behind);
        EXPECT_EQ(Physics::Raycast({0, 0, -0.6f}, Vector3::Forward, 10)->collider, around);
        Destroy(object);
        Destroy(behind->GetObject());
        Frame();
    }
}

TEST_F(CastTest, HitsSurfacesOnlyFromTheFront) {
    const Ref<MeshCollider> floor = PutFloor({0, 0, 0}, 10);
    EXPECT_TRUE(Physics::Raycast({1, 1, 1}, Vector3::Down, 10));
    EXPECT_FALSE(Physics::Raycast({1, -1, 1}, Vector3::Up, 10));
    floor->GetTransform()->SetEulerAngles({180, 0, 0});
    EXPECT_FALSE(Physics::Raycast({1, 1, 1}, Vector3::Down, 10));
    EXPECT_TRUE(Physics::Raycast({1, -1, 1}, Vector3::Up, 10));
}

// To measure a wall, a shot searches for the next surface, starting a tenth of a millimetre inside the wall.
// Then it casts back from that surface or, if there is none, from its maximum range.
TEST_F(CastTest, MeasuresDistantWallsPrecisely) {
    constexpr float Step = 0.0001f;
    for (const bool isMesh : {false, true}) {
        for (const float distance : {2.f, 90.f, 900.f}) {
            for (const float slant : {0.f, 40.f, 85.f}) {
                SCOPED_TRACE(testing::Message() << isMesh << " " << distance << " " << slant);
                const Vector3 start{-70.3f, 12.7f, 33.1f};
                const Vector3 direction = Quaternion::Euler(3, 17, 0) * Vector3::Forward;
                const Ref<SceneObject> wall = Put("Wall", start + direction * distance);
                wall->GetTransform()->SetRotation(Quaternion::Euler(3, 17, 0) *
                                                  Quaternion::Euler(0, slant, 0));
                wall->GetTransform()->SetLocalScale({400, 400, 0.2f});
                if (isMesh) {
                    SetCube(wall->AddComponent<MeshCollider>());
                } else {
                    wall->AddComponent<BoxCollider>();
                }
                const auto entry = Physics::Raycast(start, direction, 1000);
                ASSERT_TRUE(entry);
                EXPECT_FALSE(Physics::Raycast(entry->point + direction * Step, direction, 1000));
                const Vector3 end = start + direction * 1000;
                const auto exit = Physics::Linecast(end, entry->point);
                ASSERT_TRUE(exit);
                const float thickness = 0.2f / std::cos(slant * DegreesToRadians);
                EXPECT_NEAR(Vector3::Distance(entry->point, exit->point), thickness, 0.002f);
                Destroy(wall);
                Frame();
            }
        }
    }
}

TEST_F(CastTest, SeesChangesImmediately) {
    const Ref<SceneObject> parent = Put("Parent", {});
    const Ref<SceneObject> child = SceneObject::Create("Child", parent->GetTransform());
    const Ref<BoxCollider> box = child->AddComponent<BoxCollider>();
    const auto sees = [](float x = 0, Layers::Mask layers = Layers::Of(0)) {
        return Physics::Raycast({x, 0, -5}, Vector3::Forward, 10, layers).has_value();
    };
    EXPECT_TRUE(sees());

    box->SetEnabled(false);
    EXPECT_FALSE(sees());
    box->SetEnabled(true);
    EXPECT_TRUE(sees());

    parent->SetActive(false);
    EXPECT_FALSE(sees());
    parent->SetActive(true);
    EXPECT_TRUE(sees());

    parent->GetTransform()->SetPosition({20, 0, 0});
    EXPECT_FALSE(sees());
    EXPECT_TRUE(sees(20));
    parent->GetTransform()->SetPosition({30, 0, 0});
    EXPECT_TRUE(sees(30));
    child->GetTransform()->SetParent(nullptr, false);
    EXPECT_TRUE(sees());

    child->SetLayer(15);
    EXPECT_FALSE(sees());
    EXPECT_TRUE(sees(0, Layers::Of(15)));

    box->SetSize({1, 1, 1});
    box->SetCenter({7, 0, 0});
    EXPECT_FALSE(sees(0, Layers::Of(15)));
    EXPECT_TRUE(sees(7, Layers::Of(15)));
}

TEST_F(CastTest, IgnoresDestroyedCollidersImmediately) {
    const Ref<BoxCollider> old = PutBox({}, {1, 1, 1});
    const Ref<SceneObject> object = old->GetObject();
    DestroyNow(old);
    EXPECT_FALSE(old);
    EXPECT_TRUE(object->GetComponent<Collider>().IsEmpty());
    EXPECT_FALSE(Physics::Raycast({0, 0, -5}, Vector3::Forward, 10));

    const Ref<CapsuleCollider> next = object->AddComponent<CapsuleCollider>();
    EXPECT_EQ(object->GetComponent<Collider>(), next);
    EXPECT_EQ(Physics::Raycast({0, 0, -5}, Vector3::Forward, 10)->collider, next);
    Destroy(next);
    DestroyNow(next);
    Frame();
    DestroyNow(next);
}

TEST_F(CastTest, UsesTheDefaultLayersWithoutAMask) {
    PutBox({0, 0, 3}, {1, 1, 1}, 9);
    const Ref<BoxCollider> ground = PutBox({0, 0, 6}, {1, 1, 1}, 0);
    Layers::SetDefault(Layers::All & ~Layers::Of(9));
    EXPECT_EQ(Physics::Raycast({}, Vector3::Forward, 10)->collider, ground);
    Layers::SetDefault(Layers::All);
    EXPECT_NE(Physics::Raycast({}, Vector3::Forward, 10)->collider, ground);
}

TEST_F(CastTest, TheTriangleTreeFindsTheSameHitsAsTestingAllTriangles) {
    Random random(7);
    const auto point = [&](float size) {
        return Vector3{random.Float(-size, size), random.Float(-size, size), random.Float(-size, size)};
    };
    std::vector<Vector3> vertices;
    std::vector<uint32_t> indices;
    for (int i = 0; i < 1000; i++) {
        const Vector3 corner = point(20);
        for (int j = 0; j < 3; j++) {
            indices.push_back(uint32_t(vertices.size()));
            vertices.push_back(corner + point(3));
        }
    }
    const CollisionMesh mesh(vertices, indices);
    int hits = 0;
    for (int i = 0; i < 200; i++) {
        const CastRay ray(point(25), point(1).Normalized());
        CastHit found{100, {}}, expected{100, {}};
        mesh.Cast(ray, found);
        for (size_t j = 0; j < indices.size(); j += 3) {
            const CollisionMesh one({vertices[j], vertices[j + 1], vertices[j + 2]}, {0, 1, 2});
            one.Cast(ray, expected);
        }
        EXPECT_EQ(found.distance, expected.distance);
        hits += found.distance < 100;
    }
    EXPECT_GT(hits, 30);
}

TEST_F(CastTest, MeshCollidersUseTheMeshThatTheirObjectShows) {
    const Ref<SceneObject> object = Put("Crate", {0, 0, 5});
    const Ref<MeshCollider> collider = object->AddComponent<MeshCollider>();
    EXPECT_FALSE(Physics::Raycast({}, Vector3::Forward, 10));
    SetCube(collider);
    const AssetRef<Mesh> cube = collider->GetMesh();
    DestroyNow(collider);
    object->AddComponent<MeshFilter>()->SetMesh(cube);
    object->AddComponent<MeshCollider>();
    EXPECT_TRUE(Physics::Raycast({}, Vector3::Forward, 10));
}

}  // namespace
}  // namespace Engine
