#pragma once

#include "realtime/Limits.h"
#include "realtime/Player.h"

namespace Realtime {

class Client;
class View;

/// The circumstances of a call, a stream item or an instantiation.
struct MessageInfo {
    /// The server time in ms at which the server handled the message; never a sender's clock. While this
    /// client instantiates an object or writes a stream item, its estimate of the current server time.
    std::uint64_t timestamp = 0;
    /// Null if the sender has left since.
    PlayerRef sender;
    View* view = nullptr;
    /// Always set; 0 for the room itself.
    std::int32_t senderActorNumber = 0;
    /// At the time of the message, not now. Always false for stream items.
    bool senderWasMaster = false;
    /// Whether it happened before this client joined or while it was disconnected, or belongs to an object
    /// that the server has restored because this client was not allowed to destroy it.
    bool isReplayed = false;
    /// Whether it happened before this client joined, so that this client does not know what all others knew
    /// at that time. What it missed while disconnected arrives complete and in order, so it can judge that
    /// like everybody else.
    bool isFromBeforeJoin = false;
    /// Whether players who join later get the call.
    bool isBuffered = false;

    /// The number of the room's event, or of the item in its view's stream. Lost items are counted.
    std::uint32_t number = 0;

    /// The timestamp in seconds.
    double Time() const { return timestamp / 1000.0; }
};

/// An object that all players of a room have. Components that represent one derive from this class.
///
/// A client creates it with `Client::Instantiate` or `InstantiateRoomObject`. On every client, the object
/// pool then provides an object of that name, which has its id, owner and data by the time `OnInstantiated`
/// is called.
class View {
  public:
    View() = default;
    View(const View&) = delete;
    View& operator=(const View&) = delete;
    /// Objects may be destroyed with their scene: the client forgets them then.
    virtual ~View() { Forget(); }

    /// 0 while the object does not represent anything.
    std::int32_t ViewId() const { return _id; }
    /// The actor number of the player who owns the object; 0 for room objects.
    std::int32_t OwnerActorNumber() const { return OwnerOf(_id); }
    static std::int32_t OwnerOf(std::int32_t viewId) { return viewId / MaxViewIds; }
    /// Null for room objects, and while the object does not represent anything.
    const PlayerRef& Owner() const { return _owner; }
    /// Whether this client controls the object: as its owner, or as master if there is no active owner.
    bool IsMine() const;
    /// The data from the instantiating client; never null while the object represents something.
    const ListRef& InstantiationData() const { return _data; }

    /// Only players who receive this interest group get the stream; 0 means everybody. The owner may switch
    /// between groups, but not between a group and everybody: otherwise, players could become invisible to
    /// the other team.
    std::uint8_t Group() const { return _group; }
    bool SetGroup(std::uint8_t group);
    /// Whether the owner's client requests a stream item at every serialisation step. Off by default.
    bool IsStreaming() const { return _isStreaming; }
    void SetStreaming(bool isStreaming) { _isStreaming = isStreaming; }

    /// The client that this object currently belongs to, or null.
    Client* RoomClient() const { return _client; }

  protected:
    /// Called when the object has been instantiated, here or by another player. (Callback kind 18.)
    virtual void OnInstantiated(const MessageInfo&) {}
    /// Called for a remote call. Throw an error if the method or its arguments are invalid; it is logged.
    virtual void OnCall(const std::string& method, const List& arguments, const MessageInfo&) {}
    /// Called to fill in a stream item. An empty list sends none.
    virtual void OnWriteStream(List& values, const MessageInfo&) {}
    virtual void OnReadStream(const List& values, const MessageInfo&) {}

    /// Detaches the object from its client. For destruction hooks that run before the destructor.
    void Forget();

  private:
    friend class Views;

    Client* _client = nullptr;
    std::int32_t _id = 0;
    PlayerRef _owner;
    ListRef _data;
    std::uint8_t _group = 0;
    bool _isStreaming = false;
    std::uint32_t _lastStream = 0;  // the sequence number last sent, or last received
};

/// Provides and takes back the objects that players instantiate by name.
class ObjectPool {
  public:
    ObjectPool() = default;
    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;
    /// A pool is destroyed with its match: its client has no pool from then on.
    virtual ~ObjectPool();

    /// Returns null for an unknown name.
    virtual View* Instantiate(const std::string& name, const Engine::Vector3& position,
                              const Engine::Quaternion& rotation) = 0;
    /// The view still has its id, owner and data; it loses them afterwards.
    virtual void Destroy(View& view) = 0;

  private:
    friend class Views;
    Client* _client = nullptr;
};

}  // namespace Realtime
