#pragma once

#include <map>

#include "engine/scene/RoutineRunner.h"
#include "engine/scene/World.h"

namespace Engine {

/// The components with one kind of per-frame hook. It may change while it is walked: those that are added get
/// their first call in the next pass, those that are removed none any more.
class HookList {
  public:
    HookList(size_t kind, void (Component::*hook)(), const char* name)
        : _kind(kind), _hook(hook), _name(name) {}

    void Add(Component& component);
    void Remove(Component& component);
    void Run();

  private:
    size_t _kind;
    void (Component::*_hook)();
    const char* _name;
    std::vector<Component*> _components;
    bool _isRunning = false;
    bool _hasGaps = false;
};

/// What a world consists of, for the classes that make it up.
struct WorldData {
    /// InvalidOperationError when this thread already has one.
    explicit WorldData(World& owner);
    ~WorldData();

    /// This thread's; InvalidOperationError where there is none.
    static WorldData& Current();
    static bool Exists();

    // --- Coming to life and going ---

    /// After a flag changed: switches the objects below on or off and calls the hooks.
    void UpdateActive(SceneObject& root) { UpdateActive(std::vector<SceneObject*>{&root}); }
    void UpdateActive(const std::vector<SceneObject*>& roots);
    /// Runs the creation hook if it is due; an error switches the component off and is raised.
    static void CreateComponent(Component& component);
    /// Calls the enable or disable hook if the component's state asks for it.
    void UpdateOn(Component& component);
    void RunStartHooks();

    void MarkForDestruction(SceneObject& object);
    void MarkForDestruction(Component& component);
    /// What has left a dying parent lives on, unless it was destroyed itself.
    void Spare(SceneObject& object);
    void RunDestructions();
    void DestroyTree(SceneObject& root);
    void DestroyComponents(const std::vector<Component*>& components);
    /// Frees what was destroyed, as far as no code of it still runs. Called when a scene goes.
    void FreeMemory();

    // --- Scenes ---

    struct SceneChange;
    void RunSceneChanges();
    void RunSceneChange(const SceneChange& change);
    void ReplaceScenes(const std::string& name);
    void AddScene(const std::string& name);
    void RemoveScene(const std::shared_ptr<Scene>& scene);
    void ReadScene(const std::shared_ptr<Scene>& scene, std::vector<SceneObject*>& objects);
    /// Each object before those below it, until the visitor, who changes no scene, returns true.
    void Visit(bool withInactive, const std::function<bool(SceneObject&)>& visitor) const;

    static void Mark(SceneObject& object);

    World& world;

    int frame = 0;
    double time = 0;
    double physicsTime = 0;
    float lastFrameLength = 0;
    bool isInPhysicsStep = false;

    HookList frameHooks{0, &Component::EachFrame, "EachFrame"};
    HookList lateFrameHooks{1, &Component::EachLateFrame, "EachLateFrame"};
    HookList physicsHooks{2, &Component::EachPhysicsStep, "EachPhysicsStep"};
    std::vector<Component*> awaitingStart;
    RoutineRunner routines;

    struct DelayedCall {
        Ref<Component> component;
        double time;
        Action<> operation;
    };
    std::vector<DelayedCall> delayedCalls;

    std::map<World::Stage, std::vector<std::function<void()>>> work;

    std::vector<std::shared_ptr<Scene>> scenes;
    std::shared_ptr<Scene> active;
    std::shared_ptr<Scene> kept = std::make_shared<Scene>();  // holds what stays when scenes are replaced
    World::SceneReader sceneReader;
    bool startUpsAreDue = true;
    bool isDrawn = true;

    struct SceneChange {
        enum class Kind { Replace, Add, Remove } kind;
        std::string name;
        std::shared_ptr<bool> isDone;
    };
    std::vector<SceneChange> sceneChanges;

    int buildingDepth = 0;
    std::shared_ptr<Scene> buildingScene;
    bool buildsTemplates = false;
    std::vector<SceneObject*> built;
    std::vector<Transform*> templates;  // their roots

    std::vector<SceneObject*> markedObjects;
    std::vector<Component*> markedComponents;
    std::vector<Object*> destroyed;  // waiting for their memory to be freed
};

}  // namespace Engine
