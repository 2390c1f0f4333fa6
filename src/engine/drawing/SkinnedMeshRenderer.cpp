#include "engine/drawing/SkinnedMeshRenderer.h"

#include <algorithm>
#include <unordered_map>

namespace Engine {

FIELDS(SkinnedMeshRenderer, _mesh, _shadowMesh, _bones)

namespace {

void AddByName(const Ref<Transform>& at, std::unordered_map<std::string, Ref<Transform>>& found) {
    found.try_emplace(at->Name(), at);
    for (const auto& child : at->Children()) AddByName(child, found);
}

}  // namespace

void SkinnedMeshRenderer::SetMesh(AssetRef<Mesh> mesh) {
    const bool hasOtherBones = mesh && _mesh && mesh->BoneNames() != _mesh->BoneNames();
    _mesh = std::move(mesh);
    if (!hasOtherBones) return;
    _bones.clear();
    _shadowMesh = nullptr;
}

const std::vector<Ref<Transform>>& SkinnedMeshRenderer::Bones() {
    if (_bones.empty() && _mesh) FindBones();
    return _bones;
}

void SkinnedMeshRenderer::FindBones() {
    const auto& names = _mesh->BoneNames();
    if (names.empty()) return;
    for (Ref<Transform> at = GetTransform(); at; at = at->Parent()) {
        std::unordered_map<std::string, Ref<Transform>> found;
        AddByName(at, found);
        if (!std::all_of(names.begin(), names.end(),
                         [&](const auto& name) { return found.count(name) > 0; })) {
            continue;
        }
        for (const auto& name : names) _bones.push_back(found[name]);
        return;
    }
}

Bounds SkinnedMeshRenderer::GetBounds() const {
    // Poses may extend beyond the one in which the mesh was bound, so the box is computed from the bones.
    if (!_mesh) return {GetTransform()->Position(), {}};
    if (_bones.empty()) return _mesh->GetBounds().TransformedBy(GetTransform()->LocalToWorld());
    Bounds bounds;
    bool isFirst = true;
    for (const auto& bone : _bones) {
        if (!bone) continue;
        const Vector3 at = bone->Position();
        bounds = isFirst ? Bounds{at, {}} : bounds.Including(at);
        isFirst = false;
    }
    bounds.extents += Vector3{0.25f, 0.25f, 0.25f};  // for the flesh and clothes around them
    return bounds;
}

void SkinnedMeshRenderer::Collect(std::vector<DrawItem>& items, const Material* material) {
    if (!_mesh) return;
    const auto& bones = Bones();
    DrawItem item;
    item.matrix = GetTransform()->LocalToWorld();
    if (!bones.empty()) {
        const auto& bindPoses = _mesh->BindPoses();
        _pose.resize(bindPoses.size());
        for (size_t i = 0; i < _pose.size(); i++) {
            _pose[i] = i < bones.size() && bones[i] ? bones[i]->LocalToWorld() * bindPoses[i] : item.matrix;
        }
        item.bones = _pose;
    }
    item.shadowMesh = _shadowMesh.Get();
    item.bounds = GetBounds();
    AddParts(items, *_mesh, item, material);
}

}  // namespace Engine
