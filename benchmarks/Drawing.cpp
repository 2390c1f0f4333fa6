#include <string>

#include "PlainDrawing.h"
#include "engine/drawing/DrawingSystem.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/scene/World.h"

namespace {

using namespace Engine;

/// Returns a flat surface of `count` by `count` squares.
AssetRef<Mesh> MakeSheet(int count, const Vector3& right, const Vector3& up) {
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<uint32_t> triangles;
    const auto row = uint32_t(count + 1);
    for (int y = 0; y <= count; y++) {
        for (int x = 0; x <= count; x++) {
            const Vector2 part{float(x) / float(count), float(y) / float(count)};
            vertices.push_back(right * part.x + up * part.y);
            uvs.push_back({part.x * right.Length() / 4, part.y * up.Length() / 4});
        }
    }
    for (uint32_t y = 0; y + 1 < row; y++) {
        for (uint32_t x = 0; x + 1 < row; x++) {
            const uint32_t at = y * row + x;
            for (const uint32_t corner : {0u, row, row + 1, 0u, row + 1, 1u})
                triangles.push_back(at + corner);
        }
    }
    auto mesh = MakeAsset<Mesh>();
    mesh->SetVertices(std::move(vertices));
    mesh->SetUvs(std::move(uvs));
    mesh->SetTriangles(std::move(triangles));
    mesh->RecalculateNormals();
    return mesh;
}

/// 50,000 triangles: ground with rows of walls on it, and ten moving columns.
const Measure drawing("draw 50,000 triangles with shadows, 1280 x 720", [] {
    World world;
    GraphicsDevice device(1280, 720);
    const auto camera = SceneObject::CreateWith<Camera>("camera");
    camera->GetTransform()->SetPosition({0, 6, -30});
    camera->GetTransform()->SetEulerAngles({10, 0, 0});
    SceneObject::CreateWith<Surroundings>("surroundings");

    Picture stone(256, 256);
    for (size_t i = 0; i < stone.pixels.size(); i++)
        stone.pixels[i] = uint8_t(i % 4 == 3 ? 255 : 150 + i * i % 60);
    const auto texture = MakeAsset<Texture>(std::move(stone));
    texture->SetRepeats(true);
    const auto material = MakeAsset<Material>(texture);
    const auto add = [&](const AssetRef<Mesh>& mesh, const Vector3& position, int layer) {
        const auto object = SceneObject::Create("part");
        object->SetLayer(layer);
        object->GetTransform()->SetPosition(position);
        object->AddComponent<MeshFilter>()->SetMesh(mesh);
        object->AddComponent<MeshRenderer>()->SetMaterial(material);
        return object->GetTransform();
    };
    add(MakeSheet(100, {60, 0, 0}, {0, 0, 60}), {-30, 0, -25}, 0);
    const auto wall = MakeSheet(20, {5, 0, 0}, {0, 3, 0});
    for (int i = 0; i < 25; i++) add(wall, {float(i % 5) * 7 - 16, 0, float(i / 5) * 8 - 12}, 0);
    std::vector<Ref<Transform>> columns;
    const auto column = MakeSheet(22, {0.5f, 0, 0}, {0, 2, 0});
    for (int i = 0; i < 10; i++) columns.push_back(add(column, {float(i) * 2 - 10, 0, -16}, 11));

    int frame = 0;
    const auto draw = [&] {
        frame++;
        for (const auto& moving : columns)
            moving->SetPosition(moving->Position() + Vector3{0, 0, frame % 2 ? 0.1f : -0.1f});
        world.RunFrame(1.0f / 60);
        device.Present();
    };
    for (int i = 0; i < 3; i++) draw();
    const int triangles = world.System<DrawingSystem>().GetSceneRenderer()->GetStatistics().triangles;
    if (triangles < 49000)
        throw InvalidOperationError("only " + std::to_string(triangles) + " triangles were drawn");
    return CompareWithDriver(draw, 1.1);
});

}  // namespace
