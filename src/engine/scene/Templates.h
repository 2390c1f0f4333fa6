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
/// Loads all that the scene needs, so that reading it later takes no time. Makes nothing.
void PrepareSceneFile(const std::string& name, World& world);

/// The templates of a world: trees of objects that never come to life, but are copied. Once read they are
/// kept for the run.
class Templates {
  public:
    explicit Templates(World& world);
    ~Templates();

    /// The root of the template with this path; empty when there is none.
    Ref<SceneObject> Load(const std::string& path);

    static void AddReader(const std::string& ending, Assets::TemplateReader reader);

    /// What an attempt of BackgroundLoading made is read again when it is next needed.
    void ForgetAttempt(int attempt);

  private:
    friend class ObjectReader;

    /// Where a value goes that a template offers to its users.
    struct Target {
        std::vector<int> place;  // places among the children, from the root down
        std::string key;         // a component, or a setting of the object
        std::string field;       // of the component
    };
    struct Template;
    /// Objects that are copies of templates.
    using Origins = std::unordered_map<const SceneObject*, const Template*>;
    struct Template {
        Ref<SceneObject> root;
        bool isBuilt = false;  // all of its objects exist
        int attempt = 0;       // of BackgroundLoading that made it
        std::map<std::string, std::vector<Target>> values;
        Origins origins;
    };

    /// Null when there is none.
    const Template* Find(const std::string& path);
    bool Read(const std::string& path, Template& made);
    void Forget(const std::string& path);
    static void Drop(Template& made);

    World& _world;
    std::map<std::string, std::unique_ptr<Template>> _templates;
};

}  // namespace Engine
