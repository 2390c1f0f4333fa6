#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class World;

/// A set of objects that come and go together, loaded from assets/scenes/NAME.yaml.
class Scene : public std::enable_shared_from_this<Scene> {
  public:
    const std::string& Name() const { return _name; }
    /// False while it is still being read, and once it has been unloaded.
    bool IsLoaded() const { return _isLoaded; }
    std::vector<Ref<SceneObject>> Roots() const;

    // --- Changing scenes ---

    /// Replaces all others at the end of this frame: they are destroyed, hooks included, before the first
    /// hook of the new one runs. Objects that are kept across scenes stay. ResourceNotFoundError when there
    /// is no such file.
    static void Load(const std::string& name);
    /// Adds it beside the others. It is complete, creation hooks included, by the routines of the next frame.
    static std::shared_ptr<Operation> LoadAdditive(const std::string& name);
    /// The same without holding up the frame: worker threads read its pictures, models and sounds first.
    /// Tells its progress, which takes several frames. It stays away if Load replaces the others meanwhile.
    static std::shared_ptr<Operation> LoadInBackground(const std::string& name);
    /// Destroys its objects at the end of this frame. Unknown names end at once.
    static std::shared_ptr<Operation> Unload(const std::string& name);

    // --- Finding them ---

    static bool IsLoaded(const std::string& name) { return Find(name) != nullptr; }
    /// A loaded scene, or null.
    static std::shared_ptr<Scene> Find(const std::string& name);
    /// Where new objects without a parent go.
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
