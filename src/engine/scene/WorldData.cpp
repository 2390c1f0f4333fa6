#include "engine/scene/WorldData.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "engine/scene/Transform.h"

namespace Engine {
namespace {

// While a scene is removed, hooks may create objects whose hooks create objects, but not endlessly.
constexpr int MaxTeardownRounds = 100;

// A new scene may request the next one immediately. Scenes that do so endlessly must not block the frame.
constexpr int MaxSceneRounds = 5;

thread_local WorldData* current = nullptr;

}  // namespace

WorldData::WorldData(World& owner) : world(owner) {
    if (current) throw InvalidOperationError("this thread already has a world");
    current = this;
}

WorldData::~WorldData() {
    current = nullptr;
}

WorldData& WorldData::Current() {
    if (!current) throw InvalidOperationError("the engine's objects can be used on the main thread only");
    return *current;
}

bool WorldData::Exists() {
    return current != nullptr;
}

// --- Hook lists ---

void HookList::Add(Component& component) {
    int& index = component._hookIndices[_kind];
    if (index >= 0) return;
    index = int(_components.size());
    _components.push_back(&component);
}

void HookList::Remove(Component& component) {
    int& index = component._hookIndices[_kind];
    if (index < 0) return;
    if (_isRunning) {
        _components[size_t(index)] = nullptr;
        _hasGaps = true;
    } else {
        Component* const last = _components.back();
        _components[size_t(index)] = last;
        last->_hookIndices[_kind] = index;
        _components.pop_back();
    }
    index = -1;
}

void HookList::Run() {
    _isRunning = true;
    const size_t count = _components.size();
    for (size_t i = 0; i < count; i++) {
        Component* const component = _components[i];
        if (!component) continue;
        try {
            (component->*_hook)();
        } catch (...) {
            Journal::Record(std::current_exception(),
                            std::string(_name) + " of " + component->GetType().Name());
        }
    }
    _isRunning = false;
    if (!_hasGaps) return;
    _hasGaps = false;
    std::erase(_components, nullptr);
    for (size_t i = 0; i < _components.size(); i++) _components[i]->_hookIndices[_kind] = int(i);
}

// --- Activation ---

void WorldData::UpdateActive(const std::vector<SceneObject*>& roots) {
    if (buildingDepth > 0) return;  // done when the building ends

    std::vector<Component*> changed;
    const auto update = [&](auto& self, SceneObject& object, bool parentIsActive) -> void {
        const bool isActive = parentIsActive && object._activeSelf && !object._isTemplate && object.IsLive();
        if (isActive == object._active) return;
        object._active = isActive;
        changed.insert(changed.end(), object._components.begin(), object._components.end());
        for (Transform* child : object._transform->_children) self(self, *child->_object, isActive);
    };
    for (SceneObject* root : roots) {
        const Transform* parent = root->_transform->_parent;
        update(update, *root, !parent || parent->_object->_active);
    }

    for (Component* component : changed) {
        if (component->_object->_active) {
            Guard("WhenCreated of " + component->GetType().Name(), [&] { CreateComponent(*component); });
        }
    }
    for (Component* component : changed) {
        UpdateEnabled(*component);
        if (!component->_object->_active) routines.StopAll(*component);
    }
}

void WorldData::CreateComponent(Component& component) {
    if (component._isCreated || !component.IsLive() || !component._object->_active) return;
    component._isCreated = true;
    try {
        component.WhenCreated();
    } catch (...) {
        component._enabled = false;
        throw;
    }
}

void WorldData::UpdateEnabled(Component& component) {
    const bool isOn =
        component._isCreated && component._enabled && component._object->_active && component.IsLive();
    if (isOn == component._isOn) return;
    component._isOn = isOn;

    const Type::Hooks& hooks = component.GetType().OverriddenHooks();
    if (!isOn) {
        frameHooks.Remove(component);
        lateFrameHooks.Remove(component);
        physicsHooks.Remove(component);
        Guard("WhenDisabled of " + component.GetType().Name(), [&] { component.WhenDisabled(); });
        return;
    }
    if (component._isStarted) {
        if (hooks.frame) frameHooks.Add(component);
        if (hooks.lateFrame) lateFrameHooks.Add(component);
        if (hooks.physicsStep) physicsHooks.Add(component);
    } else if (hooks.start || hooks.frame || hooks.lateFrame || hooks.physicsStep) {
        awaitingStart.push_back(&component);
    }
    Guard("WhenEnabled of " + component.GetType().Name(), [&] { component.WhenEnabled(); });
}

void WorldData::RunStartHooks() {
    // Components that are added during this pass start in the next frame.
    for (Component* component : std::exchange(awaitingStart, {})) {
        if (!component->_isOn || component->_isStarted) continue;
        component->_isStarted = true;
        Guard("WhenStarted of " + component->GetType().Name(), [&] { component->WhenStarted(); });
        if (!component->_isOn) continue;
        const Type::Hooks& hooks = component->GetType().OverriddenHooks();
        if (hooks.frame) frameHooks.Add(*component);
        if (hooks.lateFrame) lateFrameHooks.Add(*component);
        if (hooks.physicsStep) physicsHooks.Add(*component);
    }
}

// --- Destruction ---

void WorldData::RunDestructions() {
    while (!markedObjects.empty() || !markedComponents.empty()) {
        DestroyComponents(std::exchange(markedComponents, {}));
        for (SceneObject* object : std::exchange(markedObjects, {})) DestroyTree(*object);
    }
}

void WorldData::DestroyComponents(const std::vector<Component*>& components) {
    const auto switchOff = [&](Component& component) {
        component._enabled = false;
        UpdateEnabled(component);
    };
    for (Component* component : components) {
        if (component->IsLive()) switchOff(*component);
    }
    for (Component* component : components) {
        if (!component->IsLive()) continue;
        switchOff(*component);  // other components' last hooks may have enabled it again
        if (component->_isCreated) {
            Guard("WhenDestroyed of " + component->GetType().Name(), [&] { component->WhenDestroyed(); });
            switchOff(*component);
        }
        routines.StopAll(*component);
        component->EndLife();
        std::erase(component->_object->_components, component);
        destroyed.push_back(component);
    }
}

void WorldData::DestroyTree(SceneObject& root) {
    if (!root.IsLive()) return;
    // Hooks may add objects below those being destroyed, which must be destroyed with them.
    std::vector<SceneObject*> dying;
    const auto collect = [&](auto& self, SceneObject& object) -> void {
        dying.push_back(&object);
        for (Transform* child : object._transform->_children) self(self, *child->_object);
    };
    std::vector<Component*> components;
    do {
        dying.clear();
        collect(collect, root);
        components.clear();
        for (SceneObject* object : dying) {
            for (Component* component : object->_components) {
                if (component != object->_transform) components.push_back(component);
            }
        }
        DestroyComponents(components);
    } while (!components.empty());

    std::erase(root._transform->Siblings(), root._transform);
    root._transform->_parent = nullptr;
    for (SceneObject* object : dying) {
        Transform& transform = *object->_transform;
        if (transform._isCreated) Guard("WhenDestroyed of a transform", [&] { transform.WhenDestroyed(); });
        transform.EndLife();
        object->_active = false;
        object->EndLife();
        destroyed.push_back(&transform);
        destroyed.push_back(object);
    }
}

void WorldData::FreeMemory() {
    const auto isGone = [](const Object* object) { return !object->IsLive(); };
    std::erase_if(awaitingStart, isGone);
    std::erase_if(markedObjects, isGone);
    std::erase_if(markedComponents, isGone);
    std::erase_if(destroyed, [](Object* object) {
        if (object->IsHeld()) return false;
        delete object;
        return true;
    });
}

void WorldData::Mark(SceneObject& object) {
    object._isMarked = true;
    for (Transform* child : object._transform->_children) Mark(*child->_object);
}

void WorldData::MarkForDestruction(SceneObject& object) {
    // Add it even if its parent is being destroyed: it may be moved away from there.
    if (!object._isMarked) Mark(object);
    markedObjects.push_back(&object);
}

void WorldData::Unmark(SceneObject& object) {
    if (!object._isMarked || std::ranges::count(markedObjects, &object) > 0) return;
    object._isMarked = false;
    for (Transform* child : object._transform->_children) Unmark(*child->_object);
}

void WorldData::MarkForDestruction(Component& component) {
    if (component._isMarked) return;
    if (&component == component._object->_transform) {
        throw InvalidOperationError("the transform of '" + component.Name() +
                                    "' cannot be destroyed without its object");
    }
    component._isMarked = true;
    markedComponents.push_back(&component);
}

// --- Scenes ---

void WorldData::RunSceneChanges() {
    for (int round = 0; round < MaxSceneRounds && !sceneChanges.empty(); round++) {
        for (const SceneChange& change : std::exchange(sceneChanges, {})) RunSceneChange(change);
    }
}

void WorldData::RunSceneChange(const SceneChange& change) {
    Guard("scene " + change.name, [&] {
        switch (change.kind) {
            case SceneChange::Kind::Replace:
                return ReplaceScenes(change.name);
            case SceneChange::Kind::Add:
                return AddScene(change.name);
            case SceneChange::Kind::Remove:
                return RemoveScene(Scene::Find(change.name));
        }
    });
    *change.isDone = true;
    if (change.kind != SceneChange::Kind::Remove && startUpsAreDue) world.RunStartUps();
}

void WorldData::ReadScene(const std::shared_ptr<Scene>& scene, std::vector<SceneObject*>& objects) {
    buildingDepth++;
    auto outerBuilt = std::exchange(built, {});
    try {
        const World::Building building(world, scene);
        sceneReader(scene->_name, world, scene);
    } catch (...) {
        buildingDepth--;
        const auto half = std::exchange(built, std::move(outerBuilt));
        for (SceneObject* object : half) DestroyTree(*object);
        throw;
    }
    buildingDepth--;
    objects = std::exchange(built, std::move(outerBuilt));
}

void WorldData::ReplaceScenes(const std::string& name) {
    // Read the new scene first, so that a file with mistakes leaves the old one in place.
    const auto scene = std::make_shared<Scene>();
    scene->_name = name;
    std::vector<SceneObject*> objects;
    ReadScene(scene, objects);

    for (const auto& old : std::vector(scenes)) RemoveScene(old);
    scene->_isLoaded = true;
    scenes.push_back(scene);
    active = scene;
    FreeMemory();
    UpdateActive(objects);
}

void WorldData::AddScene(const std::string& name) {
    const auto scene = std::make_shared<Scene>();
    scene->_name = name;
    std::vector<SceneObject*> objects;
    ReadScene(scene, objects);
    scene->_isLoaded = true;
    scenes.push_back(scene);
    UpdateActive(objects);
}

void WorldData::RemoveScene(const std::shared_ptr<Scene>& scene) {
    if (!scene) return;
    // Objects that hooks create here join the scene being removed and are destroyed with it.
    const auto formerlyActive = std::exchange(active, scene);
    for (int round = 0; !scene->_roots.empty() && round < MaxTeardownRounds; round++) {
        for (Transform* root : std::vector(scene->_roots)) {
            if (root->IsLive()) DestroyTree(*root->_object);
        }
    }
    if (active == scene) active = formerlyActive;
    if (!scene->_roots.empty())
        throw InvalidOperationError("hooks keep creating objects while scene '" + scene->_name +
                                    "' is removed");
    scene->_isLoaded = false;
    std::erase(scenes, scene);
    if (active == scene) active = scenes.empty() ? nullptr : scenes.back();
    FreeMemory();
}

void WorldData::Visit(bool withInactive, const std::function<bool(SceneObject&)>& visitor) const {
    const auto visit = [&](auto& self, const std::vector<Transform*>& transforms) -> bool {
        return std::ranges::any_of(transforms, [&](const Transform* transform) {
            if (!withInactive && !transform->_object->_active) return false;
            return visitor(*transform->_object) || self(self, transform->_children);
        });
    };
    for (const auto& scene : scenes) {
        if (visit(visit, scene->_roots)) return;
    }
    visit(visit, kept->_roots);
}

}  // namespace Engine
