#include "engine/scene/Templates.h"

#include <filesystem>

#include "engine/scene/BackgroundLoading.h"
#include "engine/scene/ObjectReader.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

std::vector<std::pair<std::string, Assets::TemplateReader>>& Readers() {
    static auto* const readers = new std::vector<std::pair<std::string, Assets::TemplateReader>>;
    return *readers;
}

void ReadObjects(const std::string& scene, World& world, const Ref<Transform>& parent) {
    // Names may come from other players, so they must not lead out of the scenes folder.
    if (scene.empty() || scene.find_first_of(std::string_view("/\\:\0", 4)) != scene.npos ||
        scene[0] == '.') {
        throw ResourceNotFoundError("there is no scene '" + scene + "'");
    }
    TextFile file(Assets::Folder() + "/scenes/" + scene + ".yaml");
    ObjectReader(file, world.System<Templates>()).ReadScene(parent);
    file.ThrowMistakes();
}

}  // namespace

void ReadSceneFile(const std::string& name, World& world, const std::shared_ptr<Scene>&) {
    ReadObjects(name, world, nullptr);
}

void PrepareSceneFile(const std::string& name, World& world) {
    // Create the objects as for the scene, but below one that is destroyed at the end of this frame.
    const World::Building building(world, nullptr);
    const struct Holder {
        ~Holder() { Destroy(object); }
        Ref<SceneObject> object;
    } holder{SceneObject::Create(name)};
    ReadObjects(name, world, holder.object->GetTransform());
}

Templates::Templates(World& world) : _world(world) {}
Templates::~Templates() {
    Assets::ForgetParameters();
}

void Templates::AddReader(const std::string& ending, Assets::TemplateReader reader) {
    Readers().emplace_back(ending, reader);
}

Ref<SceneObject> Templates::Load(const std::string& path) {
    const Template* const found = Find(path);
    return found ? found->root : nullptr;
}

const Templates::Template* Templates::Find(const std::string& path) {
    const auto known = _templates.find(path);
    if (known != _templates.end()) return known->second.get();

    // Add the template before it is read: something in it may refer to the whole.
    Template& made = *(_templates[path] = std::make_unique<Template>());
    made.attempt = BackgroundLoading::CurrentAttempt();
    bool isFound = false;
    try {
        // Keep the template's objects out of the scene that is currently being built.
        const World::Building building(_world, nullptr);
        isFound = Read(path, made);
    } catch (...) {
        Forget(path);
        throw;
    }
    if (isFound) return &made;
    Forget(path);
    const std::optional<std::string> other = Assets::FallbackPath(path);
    return other ? Find(*other) : nullptr;
}

bool Templates::Read(const std::string& path, Template& made) {
    const std::string start = Assets::Folder() + "/" + path;
    const std::string name = path.substr(path.rfind('/') + 1);
    if (std::filesystem::exists(start + ".yaml")) {
        TextFile file(start + ".yaml");
        if (!file.Root().Find("type") && !file.Root().Find("assets")) {  // these mark parameters
            ObjectReader(file, *this).ReadTemplate(made, name);
            file.ThrowMistakes();
            return true;
        }
    }
    for (const auto& [ending, reader] : Readers()) {
        if (!std::filesystem::exists(start + ending)) continue;
        made.root = reader(start + ending);
        made.root->SetName(name);
        made.isBuilt = true;
        return true;
    }
    // Paths continue inside templates: "Weapons/M4/M4_Mesh/Lod0" is a node of a model.
    const size_t slash = path.rfind('/');
    const Template* const whole = slash == path.npos ? nullptr : Find(path.substr(0, slash));
    if (!whole || whole->root.IsEmpty()) return false;
    const Ref<Transform> part = whole->root->GetTransform()->FindChild(name);
    if (part.IsEmpty()) return false;
    made.root = part->GetObject();
    made.isBuilt = whole->isBuilt;
    return true;
}

void Templates::Drop(Template& made) {
    // A part of another template is destroyed with that template.
    if (!made.root.IsEmpty() && made.root->GetTransform()->Parent().IsEmpty()) Destroy(made.root);
}

void Templates::ForgetAttempt(int attempt) {
    std::erase_if(_templates, [&](const auto& entry) {
        if (entry.second->attempt != attempt) return false;
        Drop(*entry.second);
        return true;
    });
}

void Templates::Forget(const std::string& path) {
    Drop(*_templates.at(path));
    _templates.erase(path);
}

}  // namespace Engine
