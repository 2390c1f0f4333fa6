#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/runtime/Ref.h"

namespace Engine {

/// An operation that can be stored and called: of an object (`Action<int>(this, &View::OnPage)`), or any
/// callable. It may be empty. Two actions are equal when they name the same operation of the same owner; an
/// action made from a lambda equals only its own copies.
///
/// An action whose owner is a destroyed component does nothing when called: screens may leave their
/// subscriptions behind.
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

    /// A callable that is dropped together with its owner.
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
        const std::shared_ptr<Target> target = _target;  // the call may replace the very field it came from
        if (!target) throw NullReferenceError("an empty action was called");
        if (target->hasObject && !target->object.IsLive()) return;
        const Hold hold(target->base);
        target->call(std::forward<Args>(args)...);
    }

    /// Its owner is a component that has been destroyed.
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
/// Raising calls those that are in the list at that moment. The same action may be in it twice; removing one
/// that is absent does nothing. An error of one action ends the raise and reaches whoever raised. Adding and
/// removing are safe from any thread; the event may be destroyed by one of its own actions.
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

    /// Takes out the one that was added last.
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

    /// The handlers at this moment, for callers with rules of their own about errors.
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
