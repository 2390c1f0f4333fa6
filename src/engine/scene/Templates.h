#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/Assets.h"

namespace Engine {

/// Fills an empty scene from assets/scenes/NAME.yaml.
void ReadSceneFile(const std::string& name, World& world, const std::shared_ptr<Scene>& scene);
/// Loads everything that the scene's file refers to, so that reading the scene later does not wait for it.
/// The objects that this creates are destroyed at the end of the frame.
void PrepareSceneFile(const std::string& name, World& world);

/// The templates of a world: trees of objects that never become active, but are copied. They are kept until
/// the world ends or ForgetAttempt drops them.
class Templates {
  public:
    explicit Templates(World& world);
    ~Templates();

    /// Returns the root of the template with this path, or an empty reference.
    Ref<SceneObject> Load(const std::string& path);

    static void AddReader(const std::string& ending, Assets::TemplateReader reader);

    /// Drops what an attempt of BackgroundLoading made; it is read again when it is next needed.
    void ForgetAttempt(int attempt);

  private:
    friend class ObjectReader;

    /// Where to store a value that a template offers to its users.
    struct Target {
        std::vector<int> node;  // child indices, from the root down
        std::string key;        // a component, or a setting of the object
        std::string field;      // of the component
    };
    struct Template;
    /// Maps the objects that are copies of templates to those templates.
    using Origins = std::unordered_map<const SceneObject*, const Template*>;
    struct Template {
        Ref<SceneObject> root;
        bool isBuilt = false;  // all of its objects exist
        int attempt = 0;       // the BackgroundLoading attempt that made it
        std::map<std::string, std::vector<Target>> values;
        Origins origins;
    };

    /// Returns null if there is none.
    const Template* Find(const std::string& path);
    bool Read(const std::string& path, Template& made);
    void Forget(const std::string& path);
    static void Drop(Template& made);

    World& _world;
    std::map<std::string, std::unique_ptr<Template>> _templates;
};

}  // namespace Engine
