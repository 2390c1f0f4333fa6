#pragma once

#include <cstdint>

#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick {

/// Records the present value of a state, the one before, and when and how often it changed. Snapshots copy it
/// whole; the fields may be written directly.
template <class T>
class StateTracker {
  public:
    StateTracker() = default;
    explicit StateTracker(T initial) : Current(initial) {}

    T Current{};
    T Previous{};
    /// Engine time of the last change, or the time that was given with it.
    float ChangeTime = 0;
    /// Set by every change, also by one to the same value; its reader clears it when it has reacted.
    bool Changed = false;
    int32_t ChangeCount = 0;

    static void SetStateNow(T value, StateTracker& tracker) { SetStateNow(value, tracker, -1); }
    /// A count of -1 counts on.
    static void SetStateNow(T value, StateTracker& tracker, int32_t count) {
        tracker.SetState(value, Engine::Clock::Time());
        tracker.ChangeCount = count == -1 ? tracker.ChangeCount + 1 : count;
    }
    /// Does not count.
    void SetState(T value, float time) {
        Previous = Current;
        Current = value;
        ChangeTime = time;
        Changed = true;
    }

    bool operator==(const StateTracker&) const = default;
};

}  // namespace Vornhelm::Tarnwick
