#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/scene/FieldReader.h"
#include "engine/scene/Templates.h"
#include "engine/scene/Transform.h"

namespace Engine {

/// Creates the objects of a scene or template file: first all objects with their components, then their
/// fields, so that a reference can name any object in the file.
class ObjectReader : public FieldReader {
  public:
    ObjectReader(TextFile& file, Templates& templates) : FieldReader(file), _templates(templates) {}

    /// Reads a scene. Its topmost objects become children of `parent`, or roots if that is null.
    void ReadScene(const Ref<Transform>& parent);
    /// Reads a template: one object and everything below it.
    void ReadTemplate(Templates::Template& made, const std::string& name);

  private:
    using Template = Templates::Template;
    using Target = Templates::Target;

    // --- Objects and components ---

    SceneObject& Make(const std::string& name, const Ref<Transform>& parent, const TextValue& body,
                      Template* made = nullptr);
    const Template* TemplateFor(const TextValue& use);
    void ReadBody(SceneObject& object, const TextValue& body);
    void ReadEntry(SceneObject& object, const TextValue& entry);
    void ReadComponent(SceneObject& object, const TextValue& entry);
    void ReadSetting(SceneObject& object, const TextValue& entry);
    void ReadChanges(SceneObject& object, const TextValue& changes);
    int ReadLayer(const TextValue& value);

    // --- Values that templates offer ---

    void ReadOffers(Template& made, const TextValue& offers);
    void ReadOffer(Template& made, const std::string& name, const TextValue& target);
    void SetOffered(SceneObject& object, const std::vector<Target>& targets, const TextValue& value);
    /// Returns the template that an object is a copy of, directly or within another template, or null.
    static const Template* OriginOf(const Templates::Origins& origins, Ref<Transform> node);

    // --- Fields, once all objects exist ---

    struct Work {
        Component* component;
        const TextValue* value;
        const Field* field;  // null if the value contains the component's fields
    };
    void ReadAllFields();
    void ReadComponentFields(Component& component, const TextValue& fields);

    // --- References ---

    Ref<SceneObject> FindObject(const TextValue& reference) override;
    SceneObject* FindNearest(std::string_view name);
    void ListNodes();
    void ListNodes(const Ref<Transform>& transform, int depth);

    struct Node {
        SceneObject* object;
        int depth;
        int end;  // after its last descendant
    };

    Templates& _templates;
    std::vector<SceneObject*> _roots;
    Templates::Origins _origins;
    std::vector<Work> _work;
    std::deque<TextValue> _renamed;  // copies of offered values, under the names of their targets

    std::vector<Node> _nodes;  // all objects in hierarchy order
    std::unordered_map<std::string_view, std::vector<int>> _nodesByName;
    std::unordered_map<const SceneObject*, int> _nodeOf;
    SceneObject* _owner = nullptr;  // the object whose fields are being read
};

}  // namespace Engine
