// Turns the files of artists' tools into assets and templates.

#include <algorithm>
#include <filesystem>
#include <map>
#include <tuple>

#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Model.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/drawing/Sprite.h"
#include "engine/scene/AssetParts.h"
#include "engine/scene/Assets.h"

namespace Engine {

namespace {

std::shared_ptr<Asset> ReadPicture(const std::string& file, const Type& type) {
    // A sprite shows the texture of the same file. It loads that in WhenLoaded, when it knows its own path.
    if (type.IsA(Sprite::StaticType())) return std::make_shared<Sprite>();
    if (!Texture::StaticType().IsA(type)) return nullptr;
    // Without a graphics device, the pixels are rarely needed.
    return std::make_shared<Texture>(GraphicsDevice::Exists() ? ReadPictureFile(file)
                                                              : ReadPictureSize(file));
}

std::shared_ptr<Asset> ReadModel(const std::string& file, const Type& type) {
    if (Model::StaticType().IsA(type)) return Model::Read(file);
    if (!type.IsA(Mesh::StaticType())) return nullptr;
    const auto model = Model::Read(file);
    for (const auto& node : model->Nodes()) {  // the first mesh represents the whole file
        if (node.mesh) return node.mesh.Shared();
    }
    return nullptr;
}

std::shared_ptr<Asset> ReadPartOfModel(const std::string& path, const std::string& part, const Type& type) {
    if (!Mesh::StaticType().IsA(type)) return nullptr;
    const auto model = Assets::Load<Model>(path);
    const Model::Node* const node = model ? model->FindNodeAt(part) : nullptr;
    return node ? node->mesh.Shared() : nullptr;
}

void Show(const Model::Node& node, const Ref<SceneObject>& object) {
    if (node.mesh->BoneNames().empty()) {
        object->AddComponent<MeshFilter>()->SetMesh(node.mesh);
        // Nodes named "Collider…" are invisible: mesh colliders take their shape from the filter.
        const bool isCollider = node.name.starts_with("Collider");
        if (!isCollider) object->AddComponent<MeshRenderer>()->SetMaterials(node.materials);
    } else {
        const auto renderer = object->AddComponent<SkinnedMeshRenderer>();
        renderer->SetMesh(node.mesh);
        renderer->SetMaterials(node.materials);
    }
}

/// Returns only the shape of a mesh, for its shadow: vertices with the same position and bones are merged.
AssetRef<Mesh> MakeOutline(const Mesh& mesh) {
    using Corner = std::tuple<float, float, float, std::array<uint8_t, 2>, std::array<uint8_t, 2>>;
    std::map<Corner, uint32_t> places;
    std::vector<Vector3> vertices;
    std::vector<Mesh::BoneWeight> weights;
    std::vector<uint32_t> triangles;
    for (const uint32_t index : mesh.Triangles()) {
        const Vector3& at = mesh.Vertices()[index];
        const Mesh::BoneWeight& weight = mesh.BoneWeights()[index];
        const auto [place, isNew] = places.try_emplace({at.x, at.y, at.z, weight.bones, weight.weights},
                                                       static_cast<uint32_t>(vertices.size()));
        if (isNew) {
            vertices.push_back(at);
            weights.push_back(weight);
        }
        triangles.push_back(place->second);
    }
    auto outline = MakeAsset<Mesh>();
    outline->SetVertices(std::move(vertices));
    outline->SetBoneWeights(std::move(weights));
    outline->SetTriangles(std::move(triangles));
    outline->SetBones(mesh.BoneNames(), mesh.BindPoses());
    return outline;
}

/// Levels of detail share their bones, so the outline of the simplest one can cast the shadows of all.
void ShareShadows(const std::vector<Ref<SkinnedMeshRenderer>>& renderers) {
    std::vector<Ref<SkinnedMeshRenderer>> levels;
    for (const auto& renderer : renderers) {
        const auto& bones = renderer->GetMesh()->BoneNames();
        const bool isLevel = renderer->Name().starts_with("Lod");
        if (isLevel && (levels.empty() || bones == levels[0]->GetMesh()->BoneNames()))
            levels.push_back(renderer);
    }
    if (levels.empty()) return;
    const auto coarsest = std::ranges::min_element(
        levels, {}, [](const auto& renderer) { return renderer->GetMesh()->Triangles().size(); });
    const AssetRef<Mesh> outline = MakeOutline(*(*coarsest)->GetMesh());
    for (const auto& renderer : levels) renderer->SetShadowMesh(outline);
}

/// The root represents the file; the model's top nodes are its children.
Ref<SceneObject> ReadModelTemplate(const std::string& file) {
    const std::string path =
        std::filesystem::path(file).lexically_relative(Assets::Folder()).replace_extension().generic_string();
    const auto model = Assets::Load<Model>(path);
    const auto root = SceneObject::Create(model->Name(), nullptr);
    std::vector<Ref<SceneObject>> objects;
    for (const Model::Node& node : model->Nodes()) {
        const auto& parent = node.parent < 0 ? root : objects[node.parent];
        const auto object = SceneObject::Create(node.name, parent->GetTransform());
        const auto transform = object->GetTransform();
        transform->SetLocalPosition(node.position);
        transform->SetLocalRotation(node.rotation);
        transform->SetLocalScale(node.scale);
        objects.push_back(object);
        if (node.mesh) Show(node, object);
    }
    const auto skinned = root->FindAllInDescendants<SkinnedMeshRenderer>(true);
    for (const auto& renderer : skinned) renderer->Bones();
    ShareShadows(skinned);
    return root;
}

[[maybe_unused]] const bool isRegistered = [] {
    for (const char* ending : {".png", ".jpg"}) Assets::AddReader(ending, ReadPicture);
    for (const char* ending : {".glb", ".gltf"}) {
        Assets::AddReader(ending, ReadModel);
        AssetParts::AddReader(ending, ReadPartOfModel);
        Assets::AddTemplateReader(ending, ReadModelTemplate);
    }
    return true;
}();

}  // namespace

}  // namespace Engine
