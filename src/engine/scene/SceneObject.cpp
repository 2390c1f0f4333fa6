#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Transform.h"
#include "engine/scene/WorldData.h"

namespace Engine {

SceneObject::SceneObject(WorldData& world, std::string name, const Type& transformType)
    : _world(&world), _name(std::move(name)) {
    auto* const component = static_cast<Component*>(transformType.Create());
    _transform = dynamic_cast<Transform*>(component);
    component->_object = this;
    _components.push_back(component);
}

SceneObject::~SceneObject() = default;

void SceneObject::CheckUsable() const {
    WorldData::Current();
    if (!IsLive()) throw NullReferenceError("the destroyed object '" + _name + "' was used");
}

Ref<SceneObject> SceneObject::Create(std::string name, const Ref<Transform>& parent) {
    return Create(std::move(name), parent, parent ? parent->GetType() : Transform::StaticType());
}

Ref<SceneObject> SceneObject::Create(std::string name, const Ref<Transform>& parent,
                                     const Type& transformType) {
    WorldData& world = WorldData::Current();
    if (!parent && !parent.IsEmpty()) parent->Owner();  // throws, because the parent has been destroyed
    if (!transformType.IsA(Transform::StaticType())) {
        throw ArgumentError(transformType.Name() + " is not a transform");
    }
    auto* const object = new SceneObject(world, std::move(name), transformType);
    if (parent) {
        object->_transform->_parent = parent.Get();
        parent->_children.push_back(object->_transform);
        object->_transform->WhenParentChanged(false);
    } else if (world.buildingDepth > 0 && world.buildsTemplates) {
        object->_isTemplate = true;
        world.templates.push_back(object->_transform);
        return object;
    } else {
        const auto scene = world.buildingDepth > 0 ? world.buildingScene : world.active;
        if (!scene) throw InvalidOperationError("there is no scene for the object '" + object->_name + "'");
        object->_scene = scene;
        scene->_roots.push_back(object->_transform);
    }
    if (world.buildingDepth == 0) {
        world.UpdateActive(*object);
    } else if (!parent || parent->_object->_active) {
        world.built.push_back(object);
    }
    return object;
}

void SceneObject::SetActive(bool active) {
    CheckUsable();
    if (active == _activeSelf) return;
    _activeSelf = active;
    _world->UpdateActive(*this);
}

void SceneObject::SetLayer(int layer) {
    if (layer < 0 || layer >= Layers::Count) {
        throw OutOfRangeError("layer " + std::to_string(layer) + " is not between 0 and 31");
    }
    if (layer == _layer) return;
    _layer = layer;
    _transform->NotifyWatchers();
}

Ref<Transform> SceneObject::GetTransform() const {
    CheckUsable();
    return _transform;
}

std::shared_ptr<Scene> SceneObject::GetScene() const {
    return GetTransform()->Root()->_object->_scene.lock();
}

void SceneObject::KeepAcrossScenes() {
    CheckUsable();
    if (_transform->_parent)
        throw InvalidOperationError("'" + _name + "' has a parent: only roots can be kept");
    std::erase(_transform->Siblings(), _transform);
    _scene = _world->kept;
    _world->kept->_roots.push_back(_transform);
}

Ref<Component> SceneObject::AddComponent(const Type& type) {
    CheckUsable();
    if (type.GetKind() != Type::Kind::Component) throw ArgumentError(type.Name() + " is not a component");
    if (type.IsA(Transform::StaticType())) {
        throw InvalidOperationError("'" + _name +
                                    "' already has a transform; it is chosen when an object is made");
    }
    auto* const component = static_cast<Component*>(type.Create());
    component->_object = this;
    _components.push_back(component);
    if (_active) {
        WorldData::CreateComponent(*component);
        _world->UpdateEnabled(*component);
    }
    return component;
}

bool SceneObject::Visit(Search search, bool withInactive, const Visitor& visitor) const {
    CheckUsable();
    const auto visitOwn = [&](const SceneObject& object) {
        // Iterate by index: a visitor may add components.
        for (size_t i = 0; i < object._components.size(); i++) {
            if (visitor(*object._components[i])) return true;
        }
        return false;
    };
    const auto visitBelow = [&](auto& self, const SceneObject& object) -> bool {
        if (!withInactive && !object._active) return false;
        if (visitOwn(object)) return true;
        const auto& children = object._transform->_children;
        for (size_t i = 0; i < children.size(); i++) {
            if (self(self, *children[i]->_object)) return true;
        }
        return false;
    };
    switch (search) {
        case Search::Self:
            return visitOwn(*this);
        case Search::Descendants:
            return visitBelow(visitBelow, *this);
        case Search::Ancestors:
            for (const Transform* place = _transform; place; place = place->_parent) {
                if (visitOwn(*place->_object)) return true;
            }
            return false;
    }
    return false;
}

void SceneObject::VisitScenes(const Visitor& visitor) {
    WorldData::Current().Visit(false, [&](SceneObject& object) {
        if (object._isMarked) return false;
        return std::ranges::any_of(object._components,
                                   [&](Component* one) { return !one->_isMarked && visitor(*one); });
    });
}

Ref<SceneObject> SceneObject::Find(std::string_view name) {
    Ref<SceneObject> found;
    WorldData::Current().Visit(false, [&](SceneObject& object) {
        if (object._isMarked || object._name != name) return false;
        found = &object;
        return true;
    });
    return found;
}

void Destroy(const Ref<SceneObject>& object) {
    if (object) WorldData::Current().MarkForDestruction(*object);
}
void Destroy(const Ref<Component>& component) {
    if (component) WorldData::Current().MarkForDestruction(*component);
}

}  // namespace Engine
