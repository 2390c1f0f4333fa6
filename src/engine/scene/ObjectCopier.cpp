#include <unordered_map>

#include "engine/scene/Transform.h"
#include "engine/scene/WorldData.h"

namespace Engine {

/// Makes one copy of an object and everything below it.
class ObjectCopier {
  public:
    SceneObject& Copy(const SceneObject& source, const Ref<Transform>& parent) {
        SceneObject& copy = CopyTree(source, parent);
        for (const auto& [original, component] : _components) {
            void* const start = dynamic_cast<void*>(component);
            for (const Field& field : component->GetType().ReferenceFields()) {
                Redirect(*field.type, field.In(start));
            }
        }
        return copy;
    }

    Component& CounterpartOf(const Component& source) const {
        return static_cast<Component&>(*_counterparts.at(&source));
    }

  private:
    SceneObject& CopyTree(const SceneObject& source, const Ref<Transform>& parent) {
        SceneObject& copy = *SceneObject::Create(source._name, parent, source._transform->GetType());
        copy._tag = source._tag;
        copy._layer = source._layer;
        copy._hideFlags = source._hideFlags;
        copy._activeSelf = source._activeSelf;
        _counterparts.emplace(&source, &copy);

        for (const Component* component : source._components) {
            Component* made = copy._transform;
            if (component != source._transform) {
                made = static_cast<Component*>(component->GetType().Create());
                made->_object = &copy;
                copy._components.push_back(made);
            }
            made->_enabled = component->_enabled;
            CopyFields(*component, *made);
            _counterparts.emplace(component, made);
            if (!component->GetType().ReferenceFields().empty()) _components.emplace_back(component, made);
        }
        copy._transform->WhenFieldsSet();

        for (const Transform* child : source._transform->_children)
            CopyTree(*child->_object, copy._transform);
        return copy;
    }

    static void CopyFields(const Component& from, Component& to) {
        const void* const source = dynamic_cast<const void*>(&from);
        void* const target = dynamic_cast<void*>(&to);
        for (const Field& field : from.GetType().Fields())
            field.type->copy(field.In(target), field.In(source));
    }

    /// Redirects references within the copied tree to the copy; all others stay as they are.
    void Redirect(const ValueType& type, void* value) const {
        if (type.reference) {
            const auto found = _counterparts.find(type.reference->get(value));
            if (found != _counterparts.end()) type.reference->set(value, found->second);
        } else if (type.element && type.element->HoldsReferences()) {
            for (size_t i = 0; i < type.size(value); i++) Redirect(*type.element, type.at(value, i));
        } else if (type.record) {
            void* const record = type.shared ? type.shared->get(value) : value;
            if (!record) return;
            for (const Field& field : type.record().ReferenceFields()) Redirect(*field.type, field.In(record));
        }
    }

    std::unordered_map<const Object*, Object*> _counterparts;
    std::vector<std::pair<const Component*, Component*>> _components;  // only those with references
};

Ref<SceneObject> Copy(const Ref<SceneObject>& source, const Ref<Transform>& parent) {
    const World::Building building(World::Current());
    return &ObjectCopier().Copy(*source, parent);
}

Ref<Component> CopyComponent(const Ref<Component>& source, const Ref<Transform>& parent) {
    const World::Building building(World::Current());
    ObjectCopier copier;
    copier.Copy(*source->GetObject(), parent);
    return &copier.CounterpartOf(*source);
}

}  // namespace Engine
