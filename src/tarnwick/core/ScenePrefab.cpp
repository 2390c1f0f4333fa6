#include "tarnwick/core/ScenePrefab.h"

#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick {

FIELDS(ScenePrefab)

void ScenePrefab::WhenCreated() {
    _canvas = ComponentExtensions::GetRequiredComponent<Canvas>(SceneObject::Find("Canvas"));
    GetTransform()->SetParent(_canvas->GetTransform(), false);
    GetTransform()->SetAsFirstSibling();
}

std::vector<Ref<SceneObject>> ScenePrefab::RootsOf(const std::string& sceneName) {
    const std::shared_ptr<Scene> scene = Scene::Find(sceneName);
    if (!scene) throw InvalidOperationError("the scene '" + sceneName + "' could not be loaded");
    return scene->Roots();
}

void ScenePrefab::Keep(const Ref<SceneObject>& object) {
    object->SetActive(false);
    object->GetTransform()->SetParent(GetTransform(), false);
}

}  // namespace Vornhelm::Tarnwick
