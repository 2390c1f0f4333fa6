#pragma once

#include <cstdint>

namespace Engine {

/// Base of all that a `Ref` can name: scene objects and components.
///
/// An object ends in two steps. First it is destroyed: it stops being live, yet its own fields and operations
/// stay usable for code that was still running in it. Later its memory is freed; from then on every
/// reference to it reads as empty.
class Object {
  public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    /// False once it has been destroyed.
    bool IsLive() const;

  protected:
    /// Called by the layer that owns the object, after its last hook has returned.
    void EndLife();
    /// Whether a `Hold` still needs the memory.
    bool IsHeld() const;
    /// Deletes the object as soon as nobody holds it any more.
    void GiveUp();

  private:
    friend struct WorldData;
    friend class World;
    friend class ObjectId;
    friend class Hold;
    const uint32_t _slot;
};

/// Names one object for ever: ids are never used again, addresses are.
class ObjectId {
  public:
    constexpr ObjectId() = default;
    explicit ObjectId(const Object* object);

    /// The object is set and has not been destroyed.
    bool IsLive() const;
    /// The object's memory still exists; it may have been destroyed.
    bool Exists() const;

    bool operator==(const ObjectId&) const = default;
    uint64_t Value() const { return uint64_t(_generation) << 32 | _slot; }

  private:
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

/// Keeps the memory of an object while code of it runs that outlives a single call: a task, a routine, a
/// handler. It does not keep the object live.
class Hold {
  public:
    Hold() = default;
    explicit Hold(const Object* object);
    Hold(const Hold& other) : Hold(other._object) {}
    Hold(Hold&& other) noexcept : _object(other._object) { other._object = nullptr; }
    Hold& operator=(Hold other) noexcept {
        const Object* mine = _object;
        _object = other._object;
        other._object = mine;
        return *this;
    }
    ~Hold();

  private:
    const Object* _object = nullptr;
};

}  // namespace Engine
