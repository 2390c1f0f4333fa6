#include "engine/scene/Scene.h"

#include "engine/scene/BackgroundLoading.h"
#include "engine/scene/Templates.h"
#include "engine/scene/Transform.h"
#include "engine/scene/WorldData.h"

namespace Engine {
namespace {

class SceneOperation : public Operation {
  public:
    bool IsDone() const override { return *isDone; }
    std::shared_ptr<bool> isDone = std::make_shared<bool>(false);
};

std::shared_ptr<Operation> Request(WorldData::SceneChange::Kind kind, const std::string& name) {
    const auto operation = std::make_shared<SceneOperation>();
    WorldData::Current().sceneChanges.push_back({kind, name, operation->isDone});
    return operation;
}

/// Loads a scene's files first, then its objects.
class BackgroundOperation : public Operation {
  public:
    bool IsDone() const override { return files->IsDone() && (!scene || scene->IsDone()); }
    float Progress() const override { return IsDone() ? 1 : files->Progress() * 0.95f; }

    std::shared_ptr<Operation> files;
    std::shared_ptr<Operation> scene;  // null until the files are read; stays null if it is no longer wanted
};

}  // namespace

std::vector<Ref<SceneObject>> Scene::Roots() const {
    std::vector<Ref<SceneObject>> roots;
    for (Transform* root : _roots) roots.push_back(root->GetObject());
    return roots;
}

void Scene::Load(const std::string& name) {
    Request(WorldData::SceneChange::Kind::Replace, name);
}
std::shared_ptr<Operation> Scene::LoadAdditive(const std::string& name) {
    return Request(WorldData::SceneChange::Kind::Add, name);
}
std::shared_ptr<Operation> Scene::LoadInBackground(const std::string& name) {
    World& world = World::Current();
    const auto operation = std::make_shared<BackgroundOperation>();
    const auto isWanted = [beside = Active()] { return beside->IsLoaded(); };
    const auto prepare = [name, &world, isWanted] {
        if (!isWanted()) return;
        try {
            PrepareSceneFile(name, world);
        } catch (const Error&) {
            // Creating the scene throws it again.
        }
    };
    operation->files = world.System<BackgroundLoading>().Add(name, prepare, [operation, name, isWanted] {
        if (isWanted()) operation->scene = LoadAdditive(name);
    });
    return operation;
}
std::shared_ptr<Operation> Scene::Unload(const std::string& name) {
    return Request(WorldData::SceneChange::Kind::Remove, name);
}

std::shared_ptr<Scene> Scene::Find(const std::string& name) {
    for (const auto& scene : WorldData::Current().scenes) {
        if (scene->_name == name) return scene;
    }
    return nullptr;
}

std::shared_ptr<Scene> Scene::Active() {
    return WorldData::Current().active;
}

void Scene::SetActive(const std::shared_ptr<Scene>& scene) {
    if (!scene || !scene->_isLoaded) throw ArgumentError("only a loaded scene can be the active one");
    WorldData::Current().active = scene;
}

}  // namespace Engine
