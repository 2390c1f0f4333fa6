// How the files of artists' tools become assets and templates.

#include <filesystem>

#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Model.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/drawing/Sprite.h"
#include "engine/scene/AssetParts.h"
#include "engine/scene/Assets.h"

namespace Engine {

namespace {

std::shared_ptr<Asset> ReadPicture(const std::string& file, const Type& type) {
    // A sprite shows the texture of the same file, which it finds by its path once it has one.
    if (type.IsA(Sprite::StaticType())) return std::make_shared<Sprite>();
    if (!Texture::StaticType().IsA(type)) return nullptr;
    return std::make_shared<Texture>(ReadPictureFile(file));
}

std::shared_ptr<Asset> ReadModel(const std::string& file, const Type& type) {
    if (Model::StaticType().IsA(type)) return Model::Read(file);
    if (!type.IsA(Mesh::StaticType())) return nullptr;
    const auto model = Model::Read(file);
    for (const auto& node : model->Nodes()) {  // its first mesh stands for a whole file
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
        // These are the shapes for physics: mesh colliders take them from the filter, and nobody sees them.
        const bool isCollider = node.name.starts_with("Collider");
        if (!isCollider) object->AddComponent<MeshRenderer>()->SetMaterials(node.materials);
    } else {
        const auto renderer = object->AddComponent<SkinnedMeshRenderer>();
        renderer->SetMesh(node.mesh);
        renderer->SetMaterials(node.materials);
    }
}

/// Levels of detail hang on the same bones: the coarsest throws the shadows of all.
void ShareShadows(const std::vector<Ref<SkinnedMeshRenderer>>& renderers) {
    const auto isLevel = [](const auto& renderer) { return renderer->Name().starts_with("Lod"); };
    for (const auto& renderer : renderers) {
        AssetRef<Mesh> coarsest = renderer->GetMesh();
        for (const auto& other : renderers) {
            const AssetRef<Mesh>& mesh = other->GetMesh();
            if (isLevel(renderer) && isLevel(other) && mesh->BoneNames() == coarsest->BoneNames() &&
                mesh->Triangles().size() < coarsest->Triangles().size()) {
                coarsest = mesh;
            }
        }
        if (coarsest != renderer->GetMesh()) renderer->SetShadowMesh(coarsest);
    }
}

/// The root stands for the file; the model's top nodes are its children.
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
