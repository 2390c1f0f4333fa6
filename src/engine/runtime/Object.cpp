#include "engine/runtime/Object.h"

#include <array>
#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/runtime/Error.h"

namespace Engine {
namespace {

struct Slot {
    std::atomic<uint32_t> generation = 1;
    std::atomic<int> holds = 0;  // including that of the object's owner
    std::atomic<bool> live = false;
};

/// Slots keep their address for the whole run, so that other threads can test a reference without a lock.
class SlotTable {
  public:
    static constexpr uint32_t PageSize = 4096;
    static constexpr uint32_t PageCount = 4096;

    Slot& At(uint32_t slot) { return (*_pages[slot / PageSize])[slot % PageSize]; }

    uint32_t Take() {
        std::lock_guard lock(_mutex);
        if (!_free.empty()) {
            const uint32_t slot = _free.back();
            _free.pop_back();
            return slot;
        }
        const uint32_t slot = _next++;
        if (slot / PageSize >= PageCount) throw InvalidOperationError("more than 16 million objects exist");
        auto& page = _pages[slot / PageSize];
        if (!page) page = std::make_unique<Page>();
        return slot;
    }

    void Free(uint32_t slot) {
        std::lock_guard lock(_mutex);
        _free.push_back(slot);
    }

  private:
    using Page = std::array<Slot, PageSize>;
    std::array<std::unique_ptr<Page>, PageCount> _pages;
    std::mutex _mutex;
    std::vector<uint32_t> _free;
    uint32_t _next = 1;  // slot 0 belongs to the empty reference
};

SlotTable& Slots() {
    static SlotTable* const table = new SlotTable;  // still needed while statics are destroyed
    return *table;
}

}  // namespace

Object::Object() : _slot(Slots().Take()) {
    Slots().At(_slot).live = true;
    Slots().At(_slot).holds = 1;
}

Object::~Object() {
    Slot& slot = Slots().At(_slot);
    slot.live = false;
    slot.generation++;
    Slots().Free(_slot);
}

bool Object::IsLive() const {
    return Slots().At(_slot).live;
}
void Object::EndLife() {
    Slots().At(_slot).live = false;
}
bool Object::IsHeld() const {
    return Slots().At(_slot).holds > 1;
}
void Object::ReleaseHold() {
    if (--Slots().At(_slot).holds == 0) delete this;
}

ObjectId::ObjectId(const Object* object) {
    if (!object) return;
    _slot = object->_slot;
    _generation = Slots().At(_slot).generation;
}

bool ObjectId::Exists() const {
    return _slot != 0 && Slots().At(_slot).generation == _generation;
}
bool ObjectId::IsLive() const {
    // Check in this order: another thread may be freeing the object, and a new object may take its slot.
    return _slot != 0 && Slots().At(_slot).live && Exists();
}

MemoryHold::MemoryHold(const Object* object) : _object(object) {
    if (_object) Slots().At(_object->_slot).holds++;
}

MemoryHold::~MemoryHold() {
    if (_object) const_cast<Object*>(_object)->ReleaseHold();
}

}  // namespace Engine
