#pragma once

#include <compare>
#include <functional>
#include <type_traits>

#include "engine/runtime/Error.h"
#include "engine/runtime/Object.h"

namespace Engine {

[[noreturn]] void RaiseEmptyReference(const std::type_info& type);

/// Names a scene object or component without owning it. T may also be an interface that components implement.
///
/// A Ref may be empty. It compares and hashes by identity. As a condition it is true while the object is
/// live. Using an empty one raises NullReferenceError, in every build. Copying costs nothing.
template <class T>
class Ref {
  public:
    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(U* object) : _pointer(object), _id(BaseOf(object)) {}

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : _pointer(other._pointer), _id(other._id) {}

    /// Set and not destroyed.
    explicit operator bool() const { return _id.IsLive(); }
    /// Nothing was ever set, or its memory is gone. A destroyed object is not live, but not yet empty.
    bool IsEmpty() const { return !_id.Exists(); }

    /// The object's own fields and operations, also for a short while after its destruction.
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!_id.Exists()) RaiseEmptyReference(typeid(T));
        return *_pointer;
    }
    /// The plain pointer, null when empty; for one call only, never to be stored.
    T* Get() const { return _id.Exists() ? _pointer : nullptr; }

    /// The same object as another type; empty when it is none.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    ObjectId Id() const { return _id; }
    template <class U>
    bool operator==(const Ref<U>& other) const {
        return _id == other.Id();
    }

  private:
    template <class U>
    friend class Ref;

    static const Object* BaseOf(const T* object) {
        if (!object) return nullptr;
        if constexpr (std::is_base_of_v<Object, T>) {
            return object;
        } else {
            const auto* base = dynamic_cast<const Object*>(object);
            if (!base) throw InvalidCastError(NameOf(typeid(*object)) + " cannot be referenced");
            return base;
        }
    }

    T* _pointer = nullptr;
    ObjectId _id;
};

template <class T>
Ref(T*) -> Ref<T>;

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
    size_t operator()(const Engine::Ref<T>& ref) const { return std::hash<uint64_t>()(ref.Id().Value()); }
};
