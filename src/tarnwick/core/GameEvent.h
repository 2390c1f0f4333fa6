#pragma once

#include <functional>
#include <vector>

#include "engine/runtime/Journal.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Listeners that are called in order with one argument. If one fails, the others are still called, and so
/// are those that are added during the call.
template <class T>
class GameEvent {
  public:
    std::vector<Action<T>> Listeners;

    void AddListener(Action<T> listener) {
        if (!listener) throw ArgumentNullError("no listener was given");
        Listeners.push_back(std::move(listener));
    }

    void Invoke(T argument) {
        for (size_t i = 0; i < Listeners.size(); i++) {
            const Action<T> listener = Listeners[i];
            Guard("a listener of a match", [&] { listener(argument); });
        }
    }
};

}  // namespace Vornhelm::Tarnwick
