#pragma once

#include "realtime/Limits.h"
#include "realtime/Player.h"

namespace Realtime {

class Client;
class View;

/// What comes along with a call, a stream item or an instantiation.
struct MessageInfo {
    /// Server time in ms at which the server put the message in order; never a sender's clock.
    std::uint64_t timestamp = 0;
    /// None when he has left since.
    PlayerRef sender;
    View* view = nullptr;
    /// Always set; 0 for what the room itself does.
    std::int32_t senderActorNumber = 0;
    /// At that time, not now.
    bool senderWasMaster = false;
    /// It happened before this client joined, or while it was away.
    bool isReplayed = false;
    /// Only the former: this client does not know what all others knew at that time. What it missed while
    /// away comes in full and in order, so it judges that like everybody.
    bool isFromBeforeJoin = false;
    /// Those who join later get the call as well.
    bool isBuffered = false;

    /// Which of the room's events it is, or which item of its view's stream: those that got lost count, too.
    std::uint32_t number = 0;

    /// The time stamp in seconds.
    double Time() const { return timestamp / 1000.0; }
};

/// An object that all players of a room have. Components that stand for one derive from this.
///
/// The owner's client instantiates it through `Client::Instantiate`; on every client the object pool then
/// gives an object of that name, which gets its id, owner and data before anything else happens to it.
class View {
  public:
    View() = default;
    View(const View&) = delete;
    View& operator=(const View&) = delete;
    /// Objects may go with their scene: the client forgets them then.
    virtual ~View() { Forget(); }

    /// 0 while the object stands for nothing.
    std::int32_t ViewId() const { return _id; }
    /// The actor number of the player whose object it is; 0 for room objects.
    std::int32_t OwnerActorNumber() const { return OwnerOf(_id); }
    static std::int32_t OwnerOf(std::int32_t viewId) { return viewId / MaxViewIds; }
    /// None for room objects, and when the owner has left.
    const PlayerRef& Owner() const { return _owner; }
    /// This client decides for it: it owns the object, or it is master and there is no active owner.
    bool IsMine() const;
    /// What the instantiating client gave along; never null while the object stands for something.
    const ListRef& InstantiationData() const { return _data; }

    /// Only players who receive this interest group get the stream; 0 are all. Its owner may choose another
    /// group, but what was made for all stays for all: nobody shall be seen by his own side alone.
    std::uint8_t Group() const { return _group; }
    bool SetGroup(std::uint8_t group);
    /// Whether the owner's client asks for a stream item at every serialisation step. Off at first.
    bool IsStreaming() const { return _isStreaming; }
    void SetStreaming(bool isStreaming) { _isStreaming = isStreaming; }

    /// The client that this object belongs to at the moment, or null.
    Client* RoomClient() const { return _client; }

  protected:
    /// The object was instantiated, here or by another player. (Callback kind 18.)
    virtual void OnInstantiated(const MessageInfo&) {}
    /// A remote call. A method or arguments that do not fit are to be refused by an error; it is logged.
    virtual void OnCall(const std::string& method, const List& arguments, const MessageInfo&) {}
    /// Fills in a stream item; an empty list sends none.
    virtual void OnWriteStream(List& values, const MessageInfo&) {}
    virtual void OnReadStream(const List& values, const MessageInfo&) {}

    /// Ends all that ties the object to a client. For destruction hooks that run before the destructor.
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

/// Gives and takes back the objects that players instantiate by name.
class ObjectPool {
  public:
    ObjectPool() = default;
    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;
    /// A pool goes with its match: the client that uses it has none from then on.
    virtual ~ObjectPool();

    /// None for an unknown name.
    virtual View* Instantiate(const std::string& name, const Engine::Vector3& position,
                              const Engine::Quaternion& rotation) = 0;
    /// The view still has its id, owner and data; it loses them afterwards.
    virtual void Destroy(View& view) = 0;

  private:
    friend class Views;
    Client* _client = nullptr;
};

}  // namespace Realtime
