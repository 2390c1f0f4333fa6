#pragma once

#include <map>

#include "engine/scene/RoutineRunner.h"
#include "engine/scene/World.h"

namespace Engine {

/// The components with one kind of repeated hook, such as EachFrame. The list may change while it runs: added
/// components get their first call in the next pass, and removed ones are not called any more.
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

/// The contents of a world, for the classes that implement it.
struct WorldData {
    /// Throws InvalidOperationError if this thread already has one.
    explicit WorldData(World& owner);
    ~WorldData();

    /// Returns this thread's data. Throws InvalidOperationError if there is none.
    static WorldData& Current();
    static bool Exists();

    // --- Activation and destruction ---

    /// Activates or deactivates the objects from `root` down, as their flags require, and calls their hooks.
    void UpdateActive(SceneObject& root) { UpdateActive(std::vector<SceneObject*>{&root}); }
    void UpdateActive(const std::vector<SceneObject*>& roots);
    /// Runs the creation hook if it is due. If that throws, disables the component and rethrows.
    static void CreateComponent(Component& component);
    /// Calls the enable or disable hook if the component's state requires it.
    void UpdateEnabled(Component& component);
    void RunStartHooks();

    void MarkForDestruction(SceneObject& object);
    void MarkForDestruction(Component& component);
    /// Unmarks an object that has left a parent marked for destruction, unless Destroy was called on the
    /// object itself.
    void Unmark(SceneObject& object);
    void RunDestructions();
    void DestroyTree(SceneObject& root);
    void DestroyComponents(const std::vector<Component*>& components);
    /// Frees destroyed objects, except those that a MemoryHold still needs. Called when a scene is removed.
    void FreeMemory();

    // --- Scenes ---

    struct SceneChange;
    void RunSceneChanges();
    void RunSceneChange(const SceneChange& change);
    void ReplaceScenes(const std::string& name);
    void AddScene(const std::string& name);
    void RemoveScene(const std::shared_ptr<Scene>& scene);
    void ReadScene(const std::shared_ptr<Scene>& scene, std::vector<SceneObject*>& objects);
    /// Visits each object before its children until the visitor returns true. The visitor must not change any
    /// scene.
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
    std::shared_ptr<Scene> kept = std::make_shared<Scene>();  // objects that stay when scenes are replaced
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
