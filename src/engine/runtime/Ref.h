#pragma once

#include <compare>
#include <functional>
#include <type_traits>

#include "engine/runtime/Error.h"
#include "engine/runtime/Object.h"

namespace Engine {

[[noreturn]] void ThrowEmptyReference(const std::type_info& type);

/// A non-owning reference to a scene object or component. T may be an interface that components implement.
///
/// A Ref may be empty. It compares and hashes by identity, and converts to true while the object is live.
/// Using an empty one throws NullReferenceError, in every build. Copying is cheap.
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

    /// Whether it is set and the object has not been destroyed.
    explicit operator bool() const { return _id.IsLive(); }
    /// Whether it was never set or its object has been freed. A destroyed object may not have been freed yet.
    bool IsEmpty() const { return !_id.Exists(); }

    /// Gives access to the object's own fields and functions, even if it is destroyed but not yet freed.
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!_id.Exists()) ThrowEmptyReference(typeid(T));
        return *_pointer;
    }
    /// Returns the plain pointer, or null if empty. Use it for one call only, and never store it.
    T* Get() const { return _id.Exists() ? _pointer : nullptr; }

    /// Returns the same object as a different type, or an empty reference if it is not of that type.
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
