#pragma once

#include "engine/scene/Scene.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Returns components that must exist.
class ComponentExtensions {
  public:
    class MissingComponentException : public ErrorKind<MissingComponentException, MissingComponentError> {
      public:
        MissingComponentException(const std::string& object, const std::type_info& type)
            : ErrorKind(object + " lacks " + FullNameOf(type)) {}
    };

    /// Looks on the same object; T may be an interface. Takes a component or a scene object.
    template <class T, class Object>
    static Ref<T> GetRequiredComponent(const Ref<Object>& object) {
        return Checked(object, object->template GetComponent<T>());
    }
    /// Looks on the object and below it, among active objects only.
    template <class T, class Object>
    static Ref<T> GetRequiredComponentInChildren(const Ref<Object>& object) {
        if constexpr (std::is_same_v<Object, SceneObject>) {
            return Checked(object, object->template FindInDescendants<T>());
        } else {
            return Checked(object, object->GetObject()->template FindInDescendants<T>());
        }
    }

    /// Returns the first one in a loaded scene, even on an inactive object: some screens stay inactive until
    /// they are set up.
    template <class T>
    static Ref<T> GetRequiredComponentInScene(const std::string& sceneName) {
        const std::shared_ptr<Scene> scene = Scene::Find(sceneName);
        if (!scene) throw InvalidOperationError("the scene '" + sceneName + "' could not be loaded");
        for (const Ref<SceneObject>& root : scene->Roots()) {
            if (const Ref<T> found = root->template FindInDescendants<T>(true)) return found;
        }
        throw MissingComponentException(sceneName, typeid(T));
    }

  private:
    template <class T, class Object>
    static Ref<T> Checked(const Ref<Object>& object, const Ref<T>& found) {
        if (found.IsEmpty()) throw MissingComponentException(object->ToText(), typeid(T));
        return found;
    }
};

}  // namespace Vornhelm::Tarnwick
