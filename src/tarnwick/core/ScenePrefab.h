#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/scene/Scene.h"
#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick {

/// Takes screens out of their own scenes and keeps them inactive until they are needed:
///
///     co_yield ScenePrefab::Instance()->LoadRoutine<ProfileController>("Profile");
///     ScenePrefab::Instance()->TakeComponent<ProfileController>(screens, true);
class ScenePrefab : public LazySingleton<ScenePrefab> {
    REFLECTED(ScenePrefab, LazySingleton<ScenePrefab>)

  public:
    /// Keeps the first active T on or below each of the scene's roots. Loads the scene if necessary, and
    /// unloads it at the end.
    template <class T>
    Routine LoadRoutine(std::string sceneName) {
        std::shared_ptr<Operation> loading;
        if (!Scene::IsLoaded(sceneName)) loading = Scene::LoadAdditive(sceneName);
        co_yield Wait::Frame();
        if (loading && !loading->IsDone()) co_yield loading;
        for (const Ref<SceneObject>& root : RootsOf(sceneName)) {
            if (const Ref<T> found = root->template FindInDescendants<T>()) Keep(found->GetObject());
        }
        co_yield Scene::Unload(sceneName);
    }

    /// Returns the first T, now below that parent. Throws InvalidOperationError if there is none.
    template <class T>
    Ref<T> TakeComponent(const Ref<Transform>& parent, bool active) {
        const Ref<T> found = GetObject()->FindInDescendants<T>(true);
        if (!found) throw InvalidOperationError("no " + NameOf(typeid(T)) + " was loaded");
        found->GetTransform()->SetParent(parent, false);
        found->GetObject()->SetActive(active);
        return found;
    }

  protected:
    void WhenCreated() override;

  private:
    static std::vector<Ref<SceneObject>> RootsOf(const std::string& sceneName);
    void Keep(const Ref<SceneObject>& object);

    Ref<Canvas> _canvas;
};

}  // namespace Vornhelm::Tarnwick
