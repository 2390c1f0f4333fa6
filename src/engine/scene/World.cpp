#include "engine/scene/World.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Templates.h"
#include "engine/scene/Transform.h"
#include "engine/scene/WorldData.h"

namespace Engine {
namespace {

std::vector<void (*)()>& StartUps() {
    static auto* const operations = new std::vector<void (*)()>;
    return *operations;
}

}  // namespace

World::World() : _data(std::make_unique<WorldData>(*this)) {
    _data->sceneReader = ReadSceneFile;
    _data->kept->_isLoaded = true;
    // An unnamed scene for objects that are created before any scene is loaded.
    const auto first = std::make_shared<Scene>();
    first->_isLoaded = true;
    _data->scenes.push_back(first);
    _data->active = first;
}

World::~World() {
    _data->RunDestructions();
    while (!_data->scenes.empty()) {
        const auto last = _data->scenes.back();
        if (!Guard("the end of a scene", [&] { _data->RemoveScene(last); })) std::erase(_data->scenes, last);
    }
    Guard("the end of the kept objects", [&] { _data->RemoveScene(_data->kept); });
    for (Transform* root : std::vector(_data->templates)) _data->DestroyTree(*root->_object);
    _systems.clear();
    while (!_systemOrder.empty()) _systemOrder.pop_back();
    _data->work.clear();
    // Objects that are still held are deleted with their last MemoryHold.
    for (Object* object : _data->destroyed) object->ReleaseHold();
}

World& World::Current() {
    return WorldData::Current().world;
}
bool World::Exists() {
    return WorldData::Exists();
}

void World::RunFrame(float seconds) {
    WorldData& data = *_data;
    data.frame++;
    data.lastFrameLength = seconds;
    data.time += double(seconds);

    const auto runWork = [&](Stage stage) {
        auto& work = data.work[stage];
        for (size_t i = 0; i < work.size(); i++) Guard("the engine's work", std::function(work[i]));
    };

    runWork(Stage::Input);
    data.physicsTime = std::max(data.physicsTime, data.time - double(Clock::MaxFrameTime));
    data.isInPhysicsStep = true;
    while (data.physicsTime + double(Clock::PhysicsStepLength) <= data.time) {
        data.physicsTime += double(Clock::PhysicsStepLength);
        data.physicsHooks.Run();
        runWork(Stage::PhysicsStep);
        data.routines.RunPhysicsPass();
    }
    data.isInPhysicsStep = false;
    runWork(Stage::Messages);

    data.RunStartHooks();
    data.frameHooks.Run();

    const size_t callCount = data.delayedCalls.size();  // calls may add others, which wait for the next frame
    for (size_t i = 0; i < callCount; i++) {
        if (data.delayedCalls[i].time > data.time) continue;
        const auto call = std::exchange(data.delayedCalls[i], {{}, data.time, nullptr});
        if (call.component && call.operation) Guard("a delayed call", [&] { call.operation(); });
    }
    std::erase_if(data.delayedCalls, [](const auto& call) { return !call.component; });
    data.routines.RunFramePass();

    runWork(Stage::Animate);
    data.lateFrameHooks.Run();
    runWork(Stage::Layout);
    if (data.isDrawn) runWork(Stage::Draw);

    data.RunDestructions();
    data.RunSceneChanges();
}

void World::SetDrawn(bool isDrawn) {
    _data->isDrawn = isDrawn;
}
bool World::IsDrawn() const {
    return _data->isDrawn;
}
void World::SetPaused(bool isPaused) {
    std::vector<Component*> created;
    _data->Visit(true, [&](SceneObject& object) {
        std::ranges::copy_if(object._components, std::back_inserter(created), &Component::_isCreated);
        return false;
    });
    for (Component* component : created) {
        Guard("WhenPaused of " + component->GetType().Name(), [&] { component->WhenPaused(isPaused); });
    }
}

void World::AddWork(Stage stage, std::function<void()> work) {
    _data->work[stage].push_back(std::move(work));
}
void World::SetSceneReader(SceneReader reader) {
    _data->sceneReader = std::move(reader);
}

World::StartUp::StartUp(void (*operation)()) {
    StartUps().push_back(operation);
}

void World::RunStartUps() {
    _data->startUpsAreDue = false;
    for (const auto operation : StartUps()) Guard("a start-up operation", operation);
}

// --- Building ---

World::Building::Building(World& world, std::shared_ptr<Scene> scene)
    : _data(*world._data),
      _outerScene(std::exchange(_data.buildingScene, scene)),
      _outerMakesTemplates(std::exchange(_data.buildsTemplates, scene == nullptr)) {
    _data.buildingDepth++;
}

World::Building::Building(World& world)
    : Building(world, world._data->buildingDepth > 0 ? world._data->buildingScene : world._data->active) {}

World::Building::~Building() {
    _data.buildingScene = _outerScene;
    _data.buildsTemplates = _outerMakesTemplates;
    if (--_data.buildingDepth == 0) _data.UpdateActive(std::exchange(_data.built, {}));
}

}  // namespace Engine
