#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/runtime/Ref.h"

namespace Engine {

/// A stored operation: a member function, as in `Action<int>(this, &View::OnPage)`, or any callable. May be
/// empty. Two actions are equal if they refer to the same member function of the same owner; an action made
/// from a lambda only equals its own copies.
///
/// If the owner is a component that has been destroyed, calling the action does nothing, so screens don't
/// need to unsubscribe.
template <class... Args>
class Action {
  public:
    Action() = default;
    Action(std::nullptr_t) {}

    template <class Owner, class Class, class Result>
        requires std::is_base_of_v<Class, Owner>
    Action(Owner* owner, Result (Class::*operation)(Args...))
        : _target(std::make_shared<Target>(
              [owner, operation](Args... args) { (owner->*operation)(std::forward<Args>(args)...); })) {
        SetOwner(owner);
        static_assert(sizeof(operation) <= sizeof(_target->operation));
        std::memcpy(_target->operation.data(), &operation, sizeof(operation));
    }

    /// If the owner is a component, the action does nothing once the component has been destroyed.
    template <class Owner, class Callable>
        requires std::is_invocable_v<Callable&, Args...>
    Action(Owner* owner, Callable callable) : _target(std::make_shared<Target>(std::move(callable))) {
        SetOwner(owner);
    }

    template <class Callable>
        requires(std::is_invocable_v<Callable&, Args...> && !std::is_same_v<std::decay_t<Callable>, Action>)
    Action(Callable callable) : _target(std::make_shared<Target>(std::move(callable))) {}

    explicit operator bool() const { return _target != nullptr; }

    void operator()(Args... args) const {
        const std::shared_ptr<Target> target = _target;  // the call may replace this very action
        if (!target) throw NullReferenceError("an empty action was called");
        if (target->hasObject && !target->object.IsLive()) return;
        const MemoryHold hold(target->base);
        target->call(std::forward<Args>(args)...);
    }

    /// Whether its owner is a component that has been destroyed.
    bool IsGone() const { return _target && _target->hasObject && !_target->object.IsLive(); }

    bool operator==(const Action& other) const {
        if (_target == other._target) return true;
        return _target && other._target && _target->owner && _target->owner == other._target->owner &&
               _target->operation != Operation{} && _target->operation == other._target->operation;
    }

  private:
    using Operation = std::array<unsigned char, 2 * sizeof(void*)>;

    struct Target {
        template <class Callable>
        explicit Target(Callable callable) : call(std::move(callable)) {}
        std::function<void(Args...)> call;
        const void* owner = nullptr;
        const Object* base = nullptr;
        ObjectId object;
        bool hasObject = false;
        Operation operation{};
    };

    template <class Owner>
    void SetOwner(Owner* owner) {
        _target->owner = owner;
        if constexpr (std::is_base_of_v<Object, Owner>) {
            _target->base = owner;
        } else if constexpr (std::is_polymorphic_v<Owner>) {
            _target->base = dynamic_cast<const Object*>(owner);
        }
        _target->hasObject = _target->base != nullptr;
        _target->object = ObjectId(_target->base);
    }

    std::shared_ptr<Target> _target;
};

/// A list of actions that are called together, in the order in which they were added.
///
/// Raise calls the actions that are in the list at that moment. The same action may be in it twice; removing
/// an absent one does nothing. An exception from an action ends Raise and reaches its caller. Actions can be
/// added and removed from any thread, and may destroy the event itself.
template <class... Args>
class Event {
  public:
    using Handler = Action<Args...>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    void Add(Handler handler) {
        std::lock_guard lock(_mutex);
        auto changed = std::make_shared<List>();
        if (_handlers) {
            for (const Handler& present : *_handlers) {
                if (!present.IsGone()) changed->push_back(present);
            }
        }
        changed->push_back(std::move(handler));
        _handlers = std::move(changed);
    }
    template <class Owner, class Operation>
    void Add(Owner* owner, Operation operation) {
        Add(Handler(owner, operation));
    }

    /// Removes the most recently added of the handlers that are equal to this one.
    void Remove(const Handler& handler) {
        std::lock_guard lock(_mutex);
        if (!_handlers) return;
        for (size_t i = _handlers->size(); i-- > 0;) {
            if ((*_handlers)[i] != handler) continue;
            auto changed = std::make_shared<List>(*_handlers);
            changed->erase(changed->begin() + long(i));
            _handlers = std::move(changed);
            return;
        }
    }
    template <class Owner, class Operation>
    void Remove(Owner* owner, Operation operation) {
        Remove(Handler(owner, operation));
    }

    void Clear() {
        std::lock_guard lock(_mutex);
        _handlers = nullptr;
    }

    bool IsEmpty() const {
        const auto handlers = Snapshot();
        return !handlers || handlers->empty();
    }

    /// Returns the current handlers, for callers that handle errors in their own way.
    std::vector<Handler> Handlers() const {
        const auto handlers = Snapshot();
        return handlers ? *handlers : List();
    }

    template <class... Given>
    void Raise(Given&&... args) const {
        const auto handlers = Snapshot();
        if (!handlers) return;
        for (const Handler& handler : *handlers) handler(args...);
    }

  private:
    using List = std::vector<Handler>;

    std::shared_ptr<const List> Snapshot() const {
        std::lock_guard lock(_mutex);
        return _handlers;
    }

    mutable std::mutex _mutex;
    std::shared_ptr<const List> _handlers;
};

}  // namespace Engine
