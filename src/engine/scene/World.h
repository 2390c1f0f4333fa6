#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

namespace Engine {

struct WorldData;

/// Everything that lives: the scenes with their objects, and the frame that moves them.
///
/// One frame, in this order:
///   1. Input        clocks are set, input is read, due steps of physics run, each after EachPhysicsStep
///   2. Messages     interface events and messages from other players are delivered
///   3.              WhenStarted, then EachFrame
///   4.              what CallLater was given, then routines
///   5. Animate      animators write their poses
///   6.              EachLateFrame
///   7. Layout, Draw
///   8.              destructions, then changes of scenes
///
/// A component that becomes active during the frame pass gets its first EachFrame in the next frame; one that
/// is switched off during it is not called any more. An error that leaves a hook is recorded and ends only
/// that hook.
///
/// A world belongs to the thread that made it. Its objects can be used there only.
class World {
  public:
    World();
    /// Destroys every object with its hooks.
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    /// The world of this thread; InvalidOperationError where there is none, as on worker threads.
    static World& Current();
    static bool Exists();

    /// Runs one frame that lasts the given real time, in seconds.
    void RunFrame(float seconds);
    /// Whether frames are drawn. A game that nobody looks at leaves out the Draw stage.
    void SetDrawn(bool isDrawn);
    bool IsDrawn() const;
    /// Tells all components that the application went to the background, or came back.
    void SetPaused(bool isPaused);

    // --- The engine's systems: physics, input, sound, drawing ---

    enum class Stage { Input, PhysicsStep, Messages, Animate, Layout, Draw };
    /// The work is called in every frame at its stage, in the order of adding.
    void AddWork(Stage stage, std::function<void()> work);

    /// The one T of this world, made at first use with T(World&) and destroyed after all objects.
    template <class T>
    T& System() {
        auto& slot = _systems[typeid(T)];
        if (!slot) {
            auto made = std::make_shared<T>(*this);
            _systems[typeid(T)] = made;  // making it may have asked for other systems
            _systemOrder.push_back(made);
            return *made;
        }
        return *static_cast<T*>(slot.get());
    }

    /// How scenes are read: the loader of scene files fills an empty scene with objects that have not yet
    /// been activated. Tests may give their own.
    using SceneReader =
        std::function<void(const std::string& name, World& world, const std::shared_ptr<Scene>&)>;
    void SetSceneReader(SceneReader reader);

    /// While it lasts, new objects stay without hooks; then all of them come to life together, parents first.
    class Building {
      public:
        /// Objects without a parent join the given scene; null makes them templates, which never come to
        /// life.
        Building(World& world, std::shared_ptr<Scene> scene);
        /// Objects without a parent join the active scene, or whatever an outer building fills.
        explicit Building(World& world);
        ~Building();

      private:
        WorldData& _data;
        std::shared_ptr<Scene> _outerScene;
        bool _outerMakesTemplates;
    };

    /// An operation that runs once, after the first scene has loaded and before the first frame of its
    /// objects: `static const World::StartUp startUp(&Schedulers::Initialize);`
    struct StartUp {
        explicit StartUp(void (*operation)());
    };
    /// The first scene that loads does this; tests without scenes call it themselves.
    void RunStartUps();

  private:
    std::unique_ptr<WorldData> _data;
    std::unordered_map<std::type_index, std::shared_ptr<void>> _systems;
    std::vector<std::shared_ptr<void>> _systemOrder;
};

}  // namespace Engine
