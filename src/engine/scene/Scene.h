#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class World;

/// A set of objects that are loaded from assets/scenes/NAME.yaml and unloaded together.
class Scene : public std::enable_shared_from_this<Scene> {
  public:
    const std::string& Name() const { return _name; }
    /// Returns false while the scene is still being read, and once it has been unloaded.
    bool IsLoaded() const { return _isLoaded; }
    std::vector<Ref<SceneObject>> Roots() const;

    // --- Changing scenes ---

    /// Replaces all loaded scenes with this one at the end of the frame. The last hooks of their objects run
    /// before the first hook of the new scene. Objects that are kept across scenes stay. If there is no such
    /// file, a ResourceNotFoundError is recorded and nothing changes.
    static void Load(const std::string& name);
    /// Adds a scene to the others at the end of this frame, and runs its creation hooks.
    static std::shared_ptr<Operation> LoadAdditive(const std::string& name);
    /// The same, but worker threads read its pictures, models and sounds first, so that no frame waits for
    /// them. Reports progress. The scene is dropped if the currently active one is unloaded in the meantime.
    static std::shared_ptr<Operation> LoadInBackground(const std::string& name);
    /// Destroys the scene's objects at the end of this frame. Does nothing if there is no such scene.
    static std::shared_ptr<Operation> Unload(const std::string& name);

    // --- Loaded scenes ---

    static bool IsLoaded(const std::string& name) { return Find(name) != nullptr; }
    /// Returns a loaded scene, or null.
    static std::shared_ptr<Scene> Find(const std::string& name);
    /// The scene that new objects without a parent join.
    static std::shared_ptr<Scene> Active();
    static void SetActive(const std::shared_ptr<Scene>& scene);

  private:
    friend class World;
    friend class SceneObject;
    friend class Transform;
    friend struct WorldData;

    std::string _name;
    bool _isLoaded = false;
    std::vector<Transform*> _roots;
};

}  // namespace Engine
