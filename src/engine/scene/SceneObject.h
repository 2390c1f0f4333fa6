#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/Ref.h"
#include "engine/scene/Component.h"

namespace Engine {

class Scene;
struct WorldData;

/// Where a look-up searches, starting from the object on which it is called.
enum class Search { Self, Descendants, Ancestors };

/// A thing in a scene: a name, a place in the hierarchy, and components that give it behaviour.
class SceneObject final : public Object {
  public:
    // --- Making one ---

    /// Creates an object with nothing but a transform, of the same type as the parent's: rectangles contain
    /// rectangles. Without a parent, the object joins the active scene.
    static Ref<SceneObject> Create(std::string name, const Ref<Transform>& parent = nullptr);
    static Ref<SceneObject> Create(std::string name, const Ref<Transform>& parent, const Type& transformType);
    /// Creates an object with a component on it.
    template <class T>
    static Ref<T> CreateWith(std::string name, const Ref<Transform>& parent = nullptr) {
        return Create(std::move(name), parent)->template AddComponent<T>();
    }

    // --- Properties and scene ---

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    /// Returns the name and type: "Door (SceneObject)".
    std::string ToText() const { return _name + " (SceneObject)"; }

    /// The object's own flag. SetActive runs the hooks of all affected components before it returns.
    bool IsActiveSelf() const { return _activeSelf; }
    void SetActive(bool active);
    /// Whether its own flag and those of all ancestors are set. Always false in templates.
    bool IsActive() const { return _active; }

    /// The layer for drawing and physics, 0 to 31; see Layers.h.
    int Layer() const { return _layer; }
    void SetLayer(int layer);
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }
    /// Stored, but without effect.
    int HideFlags() const { return _hideFlags; }
    void SetHideFlags(int flags) { _hideFlags = flags; }

    Ref<Transform> GetTransform() const;
    /// Returns the scene that the object belongs to; null for templates.
    std::shared_ptr<Scene> GetScene() const;
    /// Keeps the object when other scenes replace its own. Only for objects without a parent.
    void KeepAcrossScenes();

    // --- Components, in the order in which they were added to their object ---

    /// If the object is active, WhenCreated runs before this returns, and its exceptions are passed on.
    template <class T>
    Ref<T> AddComponent() {
        static_assert(std::is_same_v<typename T::Self, T>, "the class lacks its own REFLECTED line");
        return static_cast<T*>(AddComponent(T::StaticType()).Get());
    }
    Ref<Component> AddComponent(const Type& type);

    /// T may be a class, a base class or an interface.
    template <class T>
    Ref<T> GetComponent() const {
        return FindFirst<T>(Search::Self, true);
    }
    template <class T>
    std::vector<Ref<T>> GetComponents() const {
        return FindAll<T>(Search::Self, true);
    }
    /// Returns the first T on this object or below it, depth first.
    template <class T>
    Ref<T> FindInDescendants(bool withInactive = false) const {
        return FindFirst<T>(Search::Descendants, withInactive);
    }
    template <class T>
    std::vector<Ref<T>> FindAllInDescendants(bool withInactive = false) const {
        return FindAll<T>(Search::Descendants, withInactive);
    }
    /// Returns the nearest T on this object or above it, including inactive ones.
    template <class T>
    Ref<T> FindInAncestors() const {
        return FindFirst<T>(Search::Ancestors, true);
    }
    template <class T>
    std::vector<Ref<T>> FindAllInAncestors() const {
        return FindAll<T>(Search::Ancestors, true);
    }

    // --- In all loaded scenes, without objects that are marked for destruction ---

    /// Returns the first active object with this name.
    static Ref<SceneObject> Find(std::string_view name);
    /// Finds components of a type on active objects, in scene and hierarchy order. `test` must not change any
    /// scene.
    template <class T>
    static Ref<T> FindAnywhere(const std::function<bool(const Ref<T>&)>& test = nullptr) {
        Ref<T> found;
        VisitScenes([&](Component& component) {
            found = Ref<T>(Cast<T>(component));
            if (test && !found.IsEmpty() && !test(found)) found = nullptr;
            return !found.IsEmpty();
        });
        return found;
    }
    template <class T>
    static std::vector<Ref<T>> FindAllAnywhere() {
        std::vector<Ref<T>> found;
        VisitScenes([&](Component& component) {
            if (T* match = Cast<T>(component)) found.emplace_back(match);
            return false;
        });
        return found;
    }

    ~SceneObject() override;

  private:
    friend class World;
    friend class Component;
    friend class Transform;
    friend class ObjectCopier;
    friend struct WorldData;

    SceneObject(WorldData& world, std::string name, const Type& transformType);
    /// Throws NullReferenceError if it has been destroyed, InvalidOperationError if called on another thread.
    void CheckUsable() const;

    template <class T>
    static T* Cast(Component& component) {
        if constexpr (std::is_same_v<T, Component>) {
            return &component;
        } else {
            return dynamic_cast<T*>(&component);
        }
    }
    template <class T>
    Ref<T> FindFirst(Search search, bool withInactive) const {
        Ref<T> found;
        Visit(search, withInactive, [&](Component& component) {
            found = Ref<T>(Cast<T>(component));
            return !found.IsEmpty();
        });
        return found;
    }
    template <class T>
    std::vector<Ref<T>> FindAll(Search search, bool withInactive) const {
        std::vector<Ref<T>> found;
        Visit(search, withInactive, [&](Component& component) {
            if (T* match = Cast<T>(component)) found.emplace_back(match);
            return false;
        });
        return found;
    }

    /// Called for each component until it returns true. Visit returns whether it did.
    using Visitor = std::function<bool(Component&)>;
    bool Visit(Search search, bool withInactive, const Visitor& visitor) const;
    static void VisitScenes(const Visitor& visitor);

    WorldData* _world;
    std::string _name;
    std::string _tag;
    std::weak_ptr<Scene> _scene;
    Transform* _transform = nullptr;
    std::vector<Component*> _components;
    int _layer = 0;
    int _hideFlags = 0;
    bool _activeSelf = true;
    bool _active = false;
    bool _isMarked = false;    // will be destroyed at the end of the frame
    bool _isTemplate = false;  // the root of a template
};

/// Marks something for destruction at the end of the frame. Until then, nothing changes, except that look-ups
/// in all loaded scenes skip it. Destroying an object destroys everything below it. Ignores empty and
/// destroyed references.
void Destroy(const Ref<SceneObject>& object);
void Destroy(const Ref<Component>& component);

/// Copies the object and everything below it, with the same local pose, to the given parent, or to the active
/// scene if there is none. Where the original refers to a part of itself, the copy refers to its own part. If
/// the copy is active, its WhenCreated and WhenEnabled hooks run before this returns.
Ref<SceneObject> Copy(const Ref<SceneObject>& source, const Ref<Transform>& parent = nullptr);
Ref<Component> CopyComponent(const Ref<Component>& source, const Ref<Transform>& parent);
/// Copies the component's whole object and returns the component's counterpart in the copy.
template <class T>
requires std::is_base_of_v<Component, T> Ref<T> Copy(const Ref<T>& source,
                                                     const Ref<Transform>& parent = nullptr) {
    return static_cast<T*>(CopyComponent(source, parent).Get());
}

template <class T>
Ref<T> Component::GetComponent() const {
    return GetObject()->template GetComponent<T>();
}
template <class T>
std::vector<Ref<T>> Component::GetComponents() const {
    return GetObject()->template GetComponents<T>();
}

}  // namespace Engine
