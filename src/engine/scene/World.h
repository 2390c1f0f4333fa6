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

/// All scenes with their objects, and the frame that updates them.
///
/// One frame, in this order:
///   1. Input        clocks advance, input is read, due physics steps run, each after EachPhysicsStep
///   2. Messages     UI events and messages from other players are delivered
///   3.              WhenStarted, then EachFrame
///   4.              calls from CallLater, then routines
///   5. Animate      animators write their poses
///   6.              EachLateFrame
///   7. Layout, Draw
///   8.              destructions, then scene changes
///
/// A component that becomes active while the EachFrame hooks run gets its first EachFrame in the next frame;
/// one that is disabled then is not called any more. An exception that leaves a hook is recorded and ends
/// only that hook. One that leaves WhenCreated also disables the component; AddComponent throws it instead of
/// recording it.
///
/// A world belongs to the thread that created it. Its objects can only be used there.
class World {
  public:
    World();
    /// Destroys all objects, running their hooks.
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    /// Returns the world of this thread. Throws InvalidOperationError if there is none, as on worker threads.
    static World& Current();
    static bool Exists();

    /// Runs one frame of this length, in seconds.
    void RunFrame(float seconds);
    /// Whether frames are drawn. A game that nobody looks at skips the Draw stage.
    void SetDrawn(bool isDrawn);
    bool IsDrawn() const;
    /// Calls WhenPaused on all components that have ever been active.
    void SetPaused(bool isPaused);

    // --- Systems, scene building and start-up ---

    enum class Stage { Input, PhysicsStep, Messages, Animate, Layout, Draw };
    /// Calls `work` whenever this stage runs, after all work that was added to it earlier.
    void AddWork(Stage stage, std::function<void()> work);

    /// Returns this world's T, created on first use with T(World&) and destroyed after all objects.
    template <class T>
    T& System() {
        auto& slot = _systems[typeid(T)];
        if (!slot) {
            auto made = std::make_shared<T>(*this);
            _systems[typeid(T)] = made;
            _systemOrder.push_back(made);
            return *made;
        }
        return *static_cast<T*>(slot.get());
    }

    /// Fills an empty scene with objects that have not been activated yet. By default, this reads scene
    /// files; tests may set their own reader.
    using SceneReader =
        std::function<void(const std::string& name, World& world, const std::shared_ptr<Scene>&)>;
    void SetSceneReader(SceneReader reader);

    /// While this exists, new objects get no hook calls; afterwards, they become active together, parents
    /// first.
    class Building {
      public:
        /// Objects without a parent join the given scene. Null makes them templates, which are never active.
        Building(World& world, std::shared_ptr<Scene> scene);
        /// Objects without a parent join the active scene, or whatever an outer Building fills.
        explicit Building(World& world);
        ~Building();

      private:
        WorldData& _data;
        std::shared_ptr<Scene> _outerScene;
        bool _outerMakesTemplates;
    };

    /// An operation that runs once, after the first scene has loaded and before the first frame of its
    /// objects: `static const World::StartUp startUp(&MainThreadScheduler::Initialize);`
    struct StartUp {
        explicit StartUp(void (*operation)());
    };
    /// Called when the first scene loads; tests without scenes call it themselves.
    void RunStartUps();

  private:
    std::unique_ptr<WorldData> _data;
    std::unordered_map<std::type_index, std::shared_ptr<void>> _systems;
    std::vector<std::shared_ptr<void>> _systemOrder;
};

}  // namespace Engine
