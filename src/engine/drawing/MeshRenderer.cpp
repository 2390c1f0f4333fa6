#include "engine/drawing/MeshRenderer.h"

namespace Engine {

FIELDS(MeshFilter, _mesh)
FIELDS(MeshRenderer)

const Mesh* MeshRenderer::ShownMesh() const {
    if (!_filter) _filter = GetComponent<MeshFilter>();  // it may have just been added or replaced
    return _filter ? _filter->GetMesh().Get() : nullptr;
}

Bounds MeshRenderer::GetBounds() const {
    const Mesh* mesh = ShownMesh();
    const Matrix4& matrix = GetTransform()->LocalToWorld();
    return (mesh ? mesh->GetBounds() : Bounds{}).TransformedBy(matrix);
}

void MeshRenderer::Collect(std::vector<DrawItem>& items, const Material* material) {
    const Mesh* mesh = ShownMesh();
    if (!mesh) return;
    const Matrix4& matrix = GetTransform()->LocalToWorld();
    DrawItem item;
    item.matrix = matrix;
    item.bounds = mesh->GetBounds().TransformedBy(matrix);
    AddParts(items, *mesh, item, material);
}

}  // namespace Engine
