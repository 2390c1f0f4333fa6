#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Fetches components that must be there.
class ComponentExtensions {
  public:
    class MissingComponentException : public ErrorKind<MissingComponentException, MissingComponentError> {
      public:
        MissingComponentException(const std::string& object, const std::type_info& type)
            : ErrorKind(object + " lacks " + FullNameOf(type)) {}
    };

    /// On the same object; T may be an interface. Takes a component or a scene object.
    template <class T, class Object>
    static Ref<T> GetRequiredComponent(const Ref<Object>& object) {
        return Checked(object, object->template GetComponent<T>());
    }
    /// On the object or below it, active ones only.
    template <class T, class Object>
    static Ref<T> GetRequiredComponentInChildren(const Ref<Object>& object) {
        if constexpr (std::is_same_v<Object, SceneObject>) {
            return Checked(object, object->template FindInDescendants<T>());
        } else {
            return Checked(object, object->GetObject()->template FindInDescendants<T>());
        }
    }

  private:
    template <class T, class Object>
    static Ref<T> Checked(const Ref<Object>& object, const Ref<T>& found) {
        if (found.IsEmpty()) throw MissingComponentException(object->ToText(), typeid(T));
        return found;
    }
};

}  // namespace Vornhelm::Tarnwick
