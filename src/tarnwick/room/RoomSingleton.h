#pragma once

#include "tarnwick/room/RoomCallbackDispatch.h"

namespace Vornhelm::Tarnwick {

/// A component with a single instance, created on first use, that receives the callbacks of the room service
/// until it is destroyed.
template <class T>
class RoomSingleton : public RoomBehavior {
  public:
    static Ref<T> Instance() {
        if (!_instance) {
            _instance = SceneObject::CreateWith<T>(NameOf(typeid(T)));
            RoomCallbackDispatch::Targets().Add(_instance);
        }
        return _instance;
    }

  protected:
    void WhenDestroyed() override {
        if (_instance) RoomCallbackDispatch::Targets().Remove(_instance);
        _instance = nullptr;
    }

  private:
    static inline Ref<T> _instance;
};

}  // namespace Vornhelm::Tarnwick
