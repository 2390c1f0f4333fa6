#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// A component of which the game uses one, made at first use: `class Trash : public LazySingleton<Trash>`.
/// It goes with its scene; the next use makes a new one. One that stands in a scene file is not found by
/// `Instance`.
template <class T>
class LazySingleton : public Component {
  public:
    static Ref<T> Instance() {
        if (!_instance) _instance = SceneObject::CreateWith<T>(NameOf(typeid(T)));
        return _instance;
    }

  protected:
    /// The destruction of any T empties the slot.
    void WhenDestroyed() override { _instance = nullptr; }

  private:
    static inline Ref<T> _instance;
};

/// A component of which one exists between `InitializeInstance` and the end of its scene.
template <class T>
class Singleton : public Component {
  public:
    /// InvalidOperationError when there is none.
    static Ref<T> Instance() {
        if (!_instance) throw InvalidOperationError(NameOf(typeid(T)) + " has not been initialized");
        return _instance;
    }
    static bool HasInstance() { return bool(_instance); }

    /// InvalidOperationError when there is one.
    static void InitializeInstance() {
        CreateInstance();
        static_cast<Singleton&>(*_instance).SetUp();
    }

  protected:
    static void CreateInstance() {
        if (HasInstance()) throw InvalidOperationError(NameOf(typeid(T)) + " has already been initialized");
        _instance = SceneObject::CreateWith<T>(NameOf(typeid(T)));
    }
    virtual void SetUp() = 0;
    void WhenDestroyed() override { _instance = nullptr; }

  private:
    static inline Ref<T> _instance;
};

}  // namespace Vornhelm::Tarnwick
