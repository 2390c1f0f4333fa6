#pragma once

#include <deque>
#include <map>

#include "realtime/View.h"
#include "realtime/client/Link.h"
#include "realtime/codec/Messages.h"

namespace Realtime {

/// The room's objects on this client: creates and removes them, runs calls on them, and writes and reads
/// their streams. Only streams are sent from here; the Client sends everything else.
class Views {
  public:
    explicit Views(Client& client) : _client(client) {}
    ~Views();

    void SetPool(ObjectPool* pool);

    // --- Objects ---

    /// Returns null if there is no such object here.
    View* Find(std::int32_t id) const;
    int CountOf(std::int32_t owner) const;
    /// Returns a free id for an object of that player, or of the room.
    std::int32_t NextId(std::int32_t owner);
    /// Returns null if the object cannot be created or its callback fails. `data` is the event's data,
    /// decoded.
    View* Make(const Wire::Instantiation& event, const List& data, const MessageInfo& info);
    /// Returns the object to the pool.
    void Remove(View& view);
    void RemoveAllOf(std::int32_t owner);
    /// Forgets an object that disappears without the pool: with its scene, or with the room.
    void Forget(View& view);
    void ForgetAll();
    void Run(const Wire::Call& call, const MessageInfo& info);

    // --- Streams ---

    /// Adds a received item, which waits for `ReadStreams`. While messages are held back, only the newest
    /// item of each object is kept.
    void AddItem(Engine::Bytes item);
    void ReadStreams();
    /// Sends an item for each of the player's own streaming objects, at most `rate` times per second.
    void WriteStreams(int rate, Link& link);
    /// Drops the received items that are still waiting.
    void DropItems() { _items.clear(); }

  private:
    Client& _client;
    ObjectPool* _pool = nullptr;
    std::map<std::int32_t, View*> _views;
    std::int32_t _lastNumber = 0, _lastRoomNumber = 0;  // of the last assigned ids
    std::deque<Engine::Bytes> _items;
    double _nextStreams = 0;
};

}  // namespace Realtime
