#include "engine/scene/Component.h"

#include "engine/runtime/Journal.h"
#include "engine/scene/Transform.h"
#include "engine/scene/WorldData.h"

namespace Engine {

FIELDS(Component)

SceneObject& Component::Owner() const {
    WorldData::Current();
    if (!_object) throw InvalidOperationError(GetType().Name() + " is not on an object yet");
    if (!IsLive()) throw NullReferenceError("a destroyed " + GetType().Name() + " was used");
    return *_object;
}

Ref<SceneObject> Component::GetObject() const {
    return &Owner();
}
Ref<Transform> Component::GetTransform() const {
    return Owner()._transform;
}
World& Component::GetWorld() const {
    return Owner()._world->world;
}
const std::string& Component::Name() const {
    return Owner()._name;
}
std::string Component::ToText() const {
    return Name() + " (" + GetType().Name() + ")";
}

void Component::SetEnabled(bool enabled) {
    if (_object) Owner();
    if (enabled == _enabled) return;
    _enabled = enabled;
    if (_object) _object->_world->UpdateEnabled(*this);
}

bool Component::IsActiveAndEnabled() const {
    return _enabled && IsLive() && _object && _object->_active;
}

RoutineHandle Component::StartRoutine(Routine routine) {
    SceneObject& object = Owner();
    if (!object._active) {
        Journal::Error("a routine of " + ToText() + " was not started: its object is inactive");
        return {};
    }
    return object._world->routines.Start(*this, std::move(routine));
}

void Component::StopAllRoutines() {
    Owner()._world->routines.StopAll(*this);
}

void Component::CallLater(float seconds, Action<> operation) {
    WorldData& world = *Owner()._world;
    world.delayedCalls.push_back({this, world.time + double(seconds), std::move(operation)});
}

}  // namespace Engine
