#include "tarnwick/effects/SimpleDecalsDrawer.h"

#include "engine/drawing/Material.h"
#include "engine/drawing/MeshRenderer.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(SimpleDecalsDrawer)

static constexpr float DistanceFromWall = 0.001f;

Ref<SimpleDecalsDrawer> SimpleDecalsDrawer::Create(const AssetRef<Material>& material, Decals decals,
                                                   int maxDecalsCount) {
    if (!material) throw ArgumentNullError("decals need a material");
    if (decals.empty() || maxDecalsCount < 1) throw ArgumentError("there are no decals to draw");
    const auto drawer = SceneObject::CreateWith<SimpleDecalsDrawer>(material->Name() + " (decals)");
    drawer->_decals = std::move(decals);
    const size_t vertices = size_t(maxDecalsCount) * 4;
    drawer->_vertices.resize(vertices);
    drawer->_normals.resize(vertices);
    drawer->_uvs.resize(vertices);

    // The mesh is rewritten with each decal, and may extend over the whole level.
    drawer->_mesh = MakeAsset<Mesh>();
    drawer->_mesh->SetBounds({Vector3::Zero, {500, 500, 500}});
    drawer->WriteMesh();
    std::vector<uint32_t> triangles;
    for (uint32_t first = 0; first < vertices; first += 4) {
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(first + corner);
    }
    drawer->_mesh->SetTriangles(std::move(triangles));
    drawer->GetObject()->AddComponent<MeshFilter>()->SetMesh(drawer->_mesh);
    const auto renderer = drawer->GetObject()->AddComponent<MeshRenderer>();
    renderer->SetMaterial(material);
    renderer->SetCastsShadows(false);
    return drawer;
}

void SimpleDecalsDrawer::DrawDecal(const Vector3& point, const Vector3& normal, const Vector2& size,
                                   int decalIndex) {
    const Vector3 middle = point + normal * DistanceFromWall;
    const Quaternion rotation = Quaternion::LookRotation(normal);
    const Vector3 right = rotation * Vector3{size.x / 2, 0, 0}, up = rotation * Vector3{0, size.y / 2, 0};
    const std::array corners{middle - right + up, middle + right + up, middle - right - up,
                             middle + right - up};
    const auto uvs = _decals.at(size_t(decalIndex))->TextureCoordinates();
    for (size_t i = 0; i < corners.size(); i++) {
        _vertices[_next + i] = corners[i];
        _normals[_next + i] = normal;
        _uvs[_next + i] = uvs[i];
    }
    _next = (_next + corners.size()) % _vertices.size();
    WriteMesh();
}

void SimpleDecalsDrawer::Clear() {
    std::fill(_vertices.begin(), _vertices.end(), Vector3::Zero);
    _next = 0;
    WriteMesh();
}

void SimpleDecalsDrawer::WriteMesh() {
    _mesh->SetVertices(_vertices);
    _mesh->SetNormals(_normals);
    _mesh->SetUvs(_uvs);
}

}  // namespace Vornhelm::Tarnwick::Effects
