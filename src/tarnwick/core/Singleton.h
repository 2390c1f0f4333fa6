#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// A component with a single instance, created on first use: `class Trash : public LazySingleton<Trash>`. It
/// is destroyed with its scene, and the next use creates a new one. `Instance` does not find a component from
/// a scene file.
template <class T>
class LazySingleton : public Component {
  public:
    static Ref<T> Instance() {
        if (!_instance) _instance = SceneObject::CreateWith<T>(NameOf(typeid(T)));
        return _instance;
    }

  protected:
    /// Destroying any T resets the instance.
    void WhenDestroyed() override { _instance = nullptr; }

  private:
    static inline Ref<T> _instance;
};

/// A component with a single instance between `InitializeInstance` and the end of its scene.
template <class T>
class Singleton : public Component {
  public:
    /// Throws InvalidOperationError if there is none.
    static Ref<T> Instance() {
        if (!_instance) throw InvalidOperationError(NameOf(typeid(T)) + " has not been initialised");
        return _instance;
    }
    static bool HasInstance() { return bool(_instance); }

    /// Throws InvalidOperationError if there already is one.
    static void InitializeInstance() {
        CreateInstance();
        static_cast<Singleton&>(*_instance).SetUp();
    }

  protected:
    static void CreateInstance() {
        if (HasInstance()) throw InvalidOperationError(NameOf(typeid(T)) + " has already been initialised");
        _instance = SceneObject::CreateWith<T>(NameOf(typeid(T)));
    }
    virtual void SetUp() = 0;
    void WhenDestroyed() override { _instance = nullptr; }

  private:
    static inline Ref<T> _instance;
};

}  // namespace Vornhelm::Tarnwick
