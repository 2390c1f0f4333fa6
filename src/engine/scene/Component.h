#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/runtime/Event.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Type.h"

namespace Engine {

class SceneObject;
class Transform;
class World;

/// Base class of all behaviour of scene objects. The engine calls its hooks, in the order given in World.h.
///
/// Set defaults where fields are declared, not in WhenCreated: an object may be modified and called before it
/// first becomes active. An overridden hook of a base class runs only if the override calls it.
class Component : public Object {
  public:
    static const Type& StaticType();
    virtual const Type& GetType() const { return StaticType(); }

    // --- Where it belongs. These throw NullReferenceError once the component has been destroyed. ---

    Ref<SceneObject> GetObject() const;
    Ref<Transform> GetTransform() const;
    World& GetWorld() const;

    /// Returns the name of its object.
    const std::string& Name() const;
    /// Returns the name and type: "Door (Handle)".
    std::string ToText() const;

    // --- Switching ---

    /// When disabled, it gets no per-frame, late or physics-step hooks. Routines and delayed calls continue.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    /// Whether it is enabled and its object is active in the hierarchy.
    bool IsActiveAndEnabled() const;

    // --- Other components; see SceneObject.h for more look-ups ---

    /// Returns the first T on the same object, or an empty reference. T may be a base class or an interface.
    template <class T>
    Ref<T> GetComponent() const;
    template <class T>
    std::vector<Ref<T>> GetComponents() const;

    // --- Work over several frames ---

    /// Runs the first step immediately. Routines end for good when their object becomes inactive. On an
    /// inactive object, this logs an error and returns an empty handle.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();
    /// Calls `operation` once after that much engine time. Destroying this component cancels the call;
    /// disabling it does not.
    void CallLater(float seconds, Action<> operation);

  protected:
    Component() = default;

    /// Called once, inside the call that first activates the object or adds the component to an active one.
    /// The scene or copy that it belongs to is complete by then.
    virtual void WhenCreated() {}
    /// Called whenever the component becomes active and enabled, the first time after WhenCreated.
    virtual void WhenEnabled() {}
    /// Called once, before the first EachFrame.
    virtual void WhenStarted() {}
    virtual void EachFrame() {}
    /// Called after the animators have written their poses.
    virtual void EachLateFrame() {}
    /// Called before each physics step; see Clock::PhysicsStepLength.
    virtual void EachPhysicsStep() {}
    /// Called whenever the component is no longer both active and enabled, at the latest before
    /// WhenDestroyed.
    virtual void WhenDisabled() {}
    /// Called once, at the end of the frame in which the component was destroyed, if WhenCreated has run.
    virtual void WhenDestroyed() {}
    /// Called when the application goes to the background (true) or comes back (false).
    virtual void WhenPaused(bool isPaused) {}

  private:
    friend class World;
    friend class SceneObject;
    friend class Transform;
    friend class ObjectCopier;
    friend class HookList;
    friend struct WorldData;
    template <class>
    friend class TypeBuilder;

    /// Throws NullReferenceError if it has been destroyed, InvalidOperationError if called on another thread.
    SceneObject& Owner() const;

    SceneObject* _object = nullptr;
    bool _enabled = true;
    bool _isCreated = false;  // WhenCreated has been called
    bool _isOn = false;       // WhenEnabled was called last, not WhenDisabled
    bool _isStarted = false;
    bool _isMarked = false;                       // will be destroyed at the end of the frame
    std::array<int, 3> _hookIndices{-1, -1, -1};  // its indices in the world's hook lists
};

}  // namespace Engine

#include "engine/scene/SceneObject.h"  // defines the look-ups
