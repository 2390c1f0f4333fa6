#pragma once

#include <cstdint>

#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick {

/// The current and previous values of a state, and when and how often it has changed. Snapshots copy it as a
/// whole; the fields may be written directly.
template <class T>
class StateTracker {
  public:
    StateTracker() = default;
    explicit StateTracker(T initial) : Current(initial) {}

    T Current{};
    T Previous{};
    /// The time that was passed to SetState, or the engine time after SetStateNow.
    float ChangeTime = 0;
    /// Set by every change, even to the same value. Its reader resets it.
    bool Changed = false;
    int32_t ChangeCount = 0;

    static void SetStateNow(T value, StateTracker& tracker) { SetStateNow(value, tracker, -1); }
    /// If `count` is -1, the current count is increased by one.
    static void SetStateNow(T value, StateTracker& tracker, int32_t count) {
        tracker.SetState(value, Engine::Clock::Time());
        tracker.ChangeCount = count == -1 ? tracker.ChangeCount + 1 : count;
    }
    /// Does not increase the count.
    void SetState(T value, float time) {
        Previous = Current;
        Current = value;
        ChangeTime = time;
        Changed = true;
    }

    bool operator==(const StateTracker&) const = default;
};

}  // namespace Vornhelm::Tarnwick
