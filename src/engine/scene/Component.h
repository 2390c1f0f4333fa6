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

/// Base of all behaviour of scene objects. The engine calls its hooks; the frame's order stands in World.h.
///
/// Defaults are set where fields are declared, not in WhenCreated: an object may be written to and called
/// before it is first active. Hooks are overridden; a base's hook runs only when the override calls it.
class Component : public Object {
  public:
    static const Type& StaticType();
    virtual const Type& GetType() const { return StaticType(); }

    // --- Where it belongs. All of this raises NullReferenceError once the component has been destroyed. ---

    Ref<SceneObject> GetObject() const;
    Ref<Transform> GetTransform() const;
    World& GetWorld() const;

    /// Its object's name.
    const std::string& Name() const;
    /// Name and type: "Door (Handle)".
    std::string ToText() const;

    // --- Switching ---

    /// Off means: no per-frame, late or physics-step hook. Calls and routines do not look at it.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    /// Enabled, on an object that is active in the hierarchy.
    bool IsActiveAndEnabled() const;

    // --- Its neighbours; more look-ups stand in SceneObject.h ---

    /// The first T on the same object: a class, a base class or an interface. Empty when there is none.
    template <class T>
    Ref<T> GetComponent() const;
    template <class T>
    std::vector<Ref<T>> GetComponents() const;

    // --- Work over several frames ---

    /// Runs the first step at once. Routines end for good when their object becomes inactive. On an inactive
    /// object this records an error and gives an empty handle.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();
    /// Calls once after that much engine time. Only the destruction of this component cancels it.
    void CallLater(float seconds, Action<> operation);

  protected:
    Component() = default;

    /// Once, when the object is first active, inside the call that made it so. The scene or copy that it
    /// belongs to is complete by then.
    virtual void WhenCreated() {}
    /// After WhenCreated, and at every later return to active and enabled.
    virtual void WhenEnabled() {}
    /// Once, before the first EachFrame.
    virtual void WhenStarted() {}
    virtual void EachFrame() {}
    /// After the animators have written their poses.
    virtual void EachLateFrame() {}
    /// Before each step of physics; see Clock::PhysicsStepLength.
    virtual void EachPhysicsStep() {}
    /// At every loss of active or enabled, and before WhenDestroyed.
    virtual void WhenDisabled() {}
    /// Once, at the end of the frame in which it was destroyed, if WhenCreated ran.
    virtual void WhenDestroyed() {}
    /// The application went to the background (true) or came back.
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

    /// Raises NullReferenceError after its destruction, InvalidOperationError on another thread.
    SceneObject& Owner() const;

    SceneObject* _object = nullptr;
    bool _enabled = true;
    bool _isCreated = false;  // WhenCreated has been called
    bool _isOn = false;       // WhenEnabled was called last, not WhenDisabled
    bool _isStarted = false;
    bool _isMarked = false;                      // will be destroyed at the end of the frame
    std::array<int, 3> _hookPlaces{-1, -1, -1};  // in the world's lists of per-frame hooks
};

}  // namespace Engine

#include "engine/scene/SceneObject.h"  // completes the look-ups
