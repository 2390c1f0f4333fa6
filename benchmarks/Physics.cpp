#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <btBulletCollisionCommon.h>

#include <memory>

#include "Measure.h"
#include "engine/drawing/Mesh.h"
#include "engine/math/Random.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"

namespace {

using namespace Engine;

/// Hilly ground with 40 houses on it: 50,000 triangles on 100 by 100 metres.
struct Level {
    std::vector<Vector3> vertices;
    std::vector<uint32_t> indices;

    /// Adds a sheet of `count` by `count` squares, each made of two triangles.
    template <class PointAt>
    void AddSheet(int count, PointAt&& pointAt) {
        const auto first = uint32_t(vertices.size()), row = uint32_t(count + 1);
        for (int i = 0; i <= count; i++) {
            for (int j = 0; j <= count; j++)
                vertices.push_back(pointAt(float(i) / float(count), float(j) / float(count)));
        }
        for (uint32_t i = 0; i < uint32_t(count); i++) {
            for (uint32_t j = 0; j < uint32_t(count); j++) {
                const uint32_t a = first + i * row + j;
                indices.insert(indices.end(), {a, a + 1, a + row + 1, a, a + row + 1, a + row});
            }
        }
    }

    Level() {
        AddSheet(100, [](float x, float z) {
            return Vector3{x * 100 - 50, std::sin(x * 20) * std::cos(z * 17), z * 100 - 50};
        });
        Random random(3);
        for (int house = 0; house < 40; house++) {
            const Vector3 corner{random.Float(-45, 40), -1, random.Float(-45, 40)};
            const Vector3 size{random.Float(3, 8), random.Float(3, 7), random.Float(3, 8)};
            const auto at = [&](float x, float y, float z) {
                return corner + Vector3::Scale(size, {x, y, z});
            };
            AddSheet(9, [&](float u, float v) { return at(0, v, 1 - u); });
            AddSheet(9, [&](float u, float v) { return at(1, v, u); });
            AddSheet(9, [&](float u, float v) { return at(u, v, 0); });
            AddSheet(9, [&](float u, float v) { return at(1 - u, v, 1); });
            AddSheet(9, [&](float u, float v) { return at(u, 1, v); });
        }
    }
};

struct Thing {
    Vector3 position;
    bool isBox;
};

/// The same level with the same things, for the engine and for the physics library alone.
struct CastScene {
    Level level;
    std::vector<Thing> things;
    std::vector<std::pair<Vector3, Vector3>> casts;  // start and direction

    World world;
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btCollisionWorld library{&dispatcher, &broadphase, &configuration};
    btTriangleIndexVertexArray triangles{int(level.indices.size() / 3),
                                         reinterpret_cast<int*>(level.indices.data()),
                                         12,
                                         int(level.vertices.size()),
                                         &level.vertices[0].x,
                                         12};
    btBvhTriangleMeshShape surface{&triangles, true};
    btBoxShape box{{0.5f, 0.5f, 0.5f}};
    btCapsuleShape capsule{0.4f, 1};
    std::vector<std::unique_ptr<btCollisionObject>> objects;

    CastScene() {
        Random random(5);
        for (int i = 0; i < 200; i++) {
            things.push_back(
                {{random.Float(-45, 45), random.Float(0, 3), random.Float(-45, 45)}, i % 2 == 0});
        }
        for (int i = 0; i < 1000; i++) {
            const Vector3 direction =
                Quaternion::Euler(random.Float(-10, 15), random.Float(0, 360), 0) * Vector3::Forward;
            casts.emplace_back(Vector3{random.Float(-40, 40), 2.6f, random.Float(-40, 40)}, direction);
        }

        const auto mesh = MakeAsset<Mesh>();
        mesh->SetVertices(level.vertices);
        mesh->SetTriangles(level.indices);
        SceneObject::CreateWith<MeshCollider>("Level")->SetMesh(mesh);
        Add(surface, {});
        for (const Thing& thing : things) {
            const Ref<SceneObject> object = SceneObject::Create("Thing");
            object->GetTransform()->SetPosition(thing.position);
            if (thing.isBox) {
                object->AddComponent<BoxCollider>();
                Add(box, thing.position);
            } else {
                const Ref<CapsuleCollider> collider = object->AddComponent<CapsuleCollider>();
                collider->SetRadius(0.4f);
                collider->SetHeight(1.8f);
                Add(capsule, thing.position);
            }
        }
    }
    ~CastScene() {
        for (const auto& object : objects) library.removeCollisionObject(object.get());
    }

    void Add(btCollisionShape& shape, const Vector3& position) {
        auto object = std::make_unique<btCollisionObject>();
        object->setCollisionShape(&shape);
        object->setWorldTransform(
            btTransform(btQuaternion::getIdentity(), btVector3(position.x, position.y, position.z)));
        library.addCollisionObject(object.get());
        objects.push_back(std::move(object));
    }

    int CastWithLibrary(float length) {
        int hits = 0;
        for (const auto& [start, direction] : casts) {
            const Vector3 end = start + direction * length;
            const btVector3 from(start.x, start.y, start.z), to(end.x, end.y, end.z);
            btCollisionWorld::ClosestRayResultCallback result(from, to);
            result.m_flags = btTriangleRaycastCallback::kF_FilterBackfaces;
            library.rayTest(from, to, result);
            hits += result.hasHit();
        }
        return hits;
    }
    int Cast(float length) {
        int hits = 0;
        for (const auto& [start, direction] : casts)
            hits += Physics::Raycast(start, direction, length).has_value();
        return hits;
    }

    Result Compare(float length) {
        const int expected = CastWithLibrary(length), found = Cast(length);
        // The engine and the library may disagree at edges.
        if (std::abs(expected - found) > 20) {
            throw InvalidOperationError("casts hit " + ToText(found) + " colliders instead of " +
                                        ToText(expected));
        }
        return {.value = Microseconds([&] { Cast(length); }) / double(casts.size()),
                .unit = "us",
                .yardstick = Microseconds([&] { CastWithLibrary(length); }) / double(casts.size()),
                .limit = 1.3};
    }
};

const Measure shortCasts("ray cast of 20 m, 50,000 triangles", [] { return CastScene().Compare(20); });
const Measure longCasts("ray cast of 1,000 m, 50,000 triangles", [] { return CastScene().Compare(1000); });

const Measure hitboxes("toggle a player's 17 hitboxes around a cast", [] {
    CastScene scene;
    std::vector<Ref<BoxCollider>> shapes;
    for (int i = 0; i < 17; i++) {
        shapes.push_back(SceneObject::CreateWith<BoxCollider>("Bone"));
        shapes.back()->SetEnabled(false);
    }
    return Result{.value = Microseconds([&] {
                      for (const auto& shape : shapes) shape->SetEnabled(true);
                      Physics::Raycast({0, 3, -10}, Vector3::Forward, 20);
                      for (const auto& shape : shapes) shape->SetEnabled(false);
                  }),
                  .unit = "us"};
});

const Measure walking("move a walking character", [] {
    CastScene scene;
    Layers::SetCanCollide(0, 11, true);
    const auto capsule = SceneObject::CreateWith<CharacterCapsule>("Player");
    capsule->GetObject()->SetLayer(11);
    capsule->SetRadius(0.3f);
    capsule->SetHeight(1.8f);
    capsule->GetTransform()->SetPosition({0, 10, 0});
    for (int i = 0; i < 200; i++) capsule->Move({0, -0.1f, 0});
    float angle = 0;  // the character walks in circles
    const Vector3 start = capsule->GetTransform()->Position();
    const double time = Microseconds(
        [&] {
            for (int i = 0; i < 100; i++) {
                angle += 0.01f;
                capsule->Move({0.08f * std::cos(angle), -0.003f, 0.08f * std::sin(angle)});
            }
        },
        [&] { capsule->GetTransform()->SetPosition(start); });
    return Result{.value = time / 100, .unit = "us"};
});

const Measure bodies("physics: 5 falling ragdolls, 400 idle bodies", [] {
    CastScene scene;
    Layers::SetCanCollide(0, 17, true);
    std::vector<Ref<RigidBody>> falling;
    for (int figure = 0; figure < 30; figure++) {
        Ref<RigidBody> last;
        for (int i = 0; i < 16; i++) {
            const Ref<SceneObject> bone =
                SceneObject::Create("Bone", last ? last->GetTransform() : Ref<Transform>());
            bone->SetLayer(17);
            bone->GetTransform()->SetPosition({float(figure), 6 + 0.3f * float(i), 0});
            const auto collider = bone->AddComponent<CapsuleCollider>();
            collider->SetRadius(0.1f);
            collider->SetHeight(0.3f);
            collider->SetEnabled(figure < 5);
            const auto body = bone->AddComponent<RigidBody>();
            body->SetKinematic(figure >= 5);
            if (last) bone->AddComponent<CharacterJoint>()->SetConnectedBody(last);
            if (figure < 5) falling.push_back(body);
            last = body;
        }
    }
    // The impulses keep the ragdolls awake.
    return Result{.value = Microseconds([&] { scene.world.RunFrame(0.02f); },
                                        [&] {
                                            for (const auto& body : falling) body->AddImpulse({0, 0, 0.01f});
                                        }),
                  .unit = "us"};
});

}  // namespace
