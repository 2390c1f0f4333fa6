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

/// The templates of a world: trees of objects that never come to life, but are copied. Once read they are
/// kept for the run.
class Templates {
  public:
    explicit Templates(World& world);
    ~Templates();

    /// The root of the template with this path; empty when there is none.
    Ref<SceneObject> Load(const std::string& path);

    static void AddReader(const std::string& ending, Assets::TemplateReader reader);

  private:
    friend class ObjectReader;

    /// Where a value goes that a template offers to its users.
    struct Target {
        std::vector<int> place;  // places among the children, from the root down
        std::string key;         // a component, or a setting of the object
        std::string field;       // of the component
    };
    struct Template {
        std::string path;
        Ref<SceneObject> root;
        bool isBuilt = false;  // all of its objects exist
        std::map<std::string, std::vector<Target>> values;
    };

    /// Null when there is none.
    const Template* Find(const std::string& path);
    bool Read(const std::string& path, Template& made);
    void Forget(const std::string& path);

    World& _world;
    std::map<std::string, std::unique_ptr<Template>> _templates;
    /// Objects inside of templates that are copies of other templates.
    std::unordered_map<const SceneObject*, const Template*> _origins;
};

}  // namespace Engine
