#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/physics/BodyState.h"
#include "engine/physics/PhysicsListeners.h"

class btDispatcher;
class btPersistentManifold;

namespace Engine {

/// Keeps track of what touches what from step to step, and calls the listeners in PhysicsListeners.h.
class ContactTracker {
  public:
    /// Collects the contacts that the physics library has found in a step.
    void Find(btDispatcher& dispatcher);
    void NotifyListeners();
    /// Immediately ends all contacts of a collider that is being removed.
    void End(ColliderState& collider);

  private:
    struct Touch {
        ColliderState* first;
        ColliderState* second;
        bool isTrigger;
        uint32_t step = 0;         // in which it was last seen
        bool isAnnounced = false;  // listeners have been called
        Vector3 relativeVelocity = {};
        std::vector<Vector3> points = {};
    };
    using Key = std::pair<uint32_t, uint32_t>;  // numbers of both colliders, the lower one first

    void Find(const btPersistentManifold& contacts);
    void NotifyContactListeners(const Touch& touch);
    void NotifyTriggerListeners(const Touch& touch, const char* what,
                                void (TriggerListener::*notice)(const Ref<Collider>&));
    static void Uncount(const Touch& touch);

    std::map<Key, Touch> _touches;
    uint32_t _step = 0;
};

}  // namespace Engine
