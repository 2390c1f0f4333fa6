#pragma once

#include <cstdint>

namespace Engine {

/// Base class of everything that a `Ref` can refer to: scene objects and components.
///
/// An object ends in two steps. First it is destroyed: it is no longer live, but its own fields and functions
/// can still be used by code that was running in it. Later its memory is freed; from then on, every reference
/// to it is empty.
class Object {
  public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    /// Returns false once it has been destroyed.
    bool IsLive() const;

  protected:
    /// Called by the layer that owns the object, after its last hook has returned.
    void EndLife();
    /// Whether a `MemoryHold` still needs the memory.
    bool IsHeld() const;
    /// Releases one hold, and deletes the object if that was the last.
    void ReleaseHold();

  private:
    friend struct WorldData;
    friend class World;
    friend class ObjectId;
    friend class MemoryHold;
    const uint32_t _slot;
};

/// Identifies one object for ever: unlike addresses, ids are never reused.
class ObjectId {
  public:
    constexpr ObjectId() = default;
    explicit ObjectId(const Object* object);

    /// Whether the id is set and its object has not been destroyed.
    bool IsLive() const;
    /// Whether the object's memory still exists, even if the object has been destroyed.
    bool Exists() const;

    bool operator==(const ObjectId&) const = default;
    uint64_t Value() const { return uint64_t(_generation) << 32 | _slot; }

  private:
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

/// Keeps an object's memory while a task, routine or handler of that object runs. Does not keep the object
/// live.
class MemoryHold {
  public:
    MemoryHold() = default;
    explicit MemoryHold(const Object* object);
    MemoryHold(const MemoryHold& other) : MemoryHold(other._object) {}
    MemoryHold(MemoryHold&& other) noexcept : _object(other._object) { other._object = nullptr; }
    MemoryHold& operator=(MemoryHold other) noexcept {
        const Object* mine = _object;
        _object = other._object;
        other._object = mine;
        return *this;
    }
    ~MemoryHold();

  private:
    const Object* _object = nullptr;
};

}  // namespace Engine
