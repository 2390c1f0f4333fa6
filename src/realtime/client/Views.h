#pragma once

#include <deque>
#include <map>

#include "realtime/View.h"
#include "realtime/client/Link.h"
#include "realtime/codec/Messages.h"

namespace Realtime {

/// The room's objects on this client: makes them and takes them away, runs calls on them, and writes and
/// reads their streams. Streams apart, it is the Client that tells the others.
class Views {
  public:
    explicit Views(Client& client) : _client(client) {}
    ~Views();

    void SetPool(ObjectPool* pool);

    // --- Objects ---

    /// None when there is no such object here.
    View* Find(std::int32_t id) const;
    int CountOf(std::int32_t owner) const;
    /// A free id for an object of that player, or of the room.
    std::int32_t NextId(std::int32_t owner);
    /// None when the pool has no such object, or its callback fails. `data` are those of the event, decoded.
    View* Make(const Wire::Instantiation& event, const List& data, const MessageInfo& info);
    /// Gives it back to the pool.
    void Remove(View& view);
    void RemoveAllOf(std::int32_t owner);
    /// It goes without the pool: with its scene, or with the room.
    void Forget(View& view);
    void ForgetAll();
    void Run(const Wire::Call& call, const MessageInfo& info);

    // --- Streams ---

    /// An item that has come. It waits for `ReadStreams`, and while messages are held only the newest one of
    /// each object does.
    void AddItem(Engine::Bytes item);
    void ReadStreams();
    /// Sends an item for each of the player's own objects that stream, so many times a second.
    void WriteStreams(int rate, Link& link);
    /// Those that wait.
    void DropItems() { _items.clear(); }

  private:
    Client& _client;
    ObjectPool* _pool = nullptr;
    std::map<std::int32_t, View*> _views;
    std::int32_t _lastNumber = 0, _lastRoomNumber = 0;  // of the ids that were given
    std::deque<Engine::Bytes> _items;
    double _nextStreams = 0;
};

}  // namespace Realtime
