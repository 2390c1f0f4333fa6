#pragma once

#include "realtime/server/HostedRoom.h"
#include "realtime/sharing/Networks.h"

namespace Realtime {

/// All clients and rooms of a server, without the network: messages and the time are passed in, answers and
/// events go out through the outlet. The same input gives the same output, apart from random ids and
/// secrets.
class Hall {
  public:
    struct Limits {
        int clients = 500;
        int rooms = 200;
    };

    Hall(Limits limits, Outlet& outlet) : _limits(limits), _outlet(outlet) {}

    /// Called when a client has connected from some network, see NetworkOf. If all places are taken, the
    /// client gets one from the network that holds the most, or is disconnected.
    /// `packsStreams` is what the client has announced, see StreamMessages.h.
    void Open(ConnectionId connection, const std::string& network, Milliseconds now,
              bool packsStreams = false);
    /// Called when the connection has ended, for whatever reason.
    void Close(ConnectionId connection, Milliseconds now);
    /// Handles a message. A client that sends what no client should is kicked.
    void Receive(ConnectionId connection, Engine::ByteView message, Channel channel, Milliseconds now);
    /// Kicks a client that has sent more than can be kept until its turn.
    void Kick(ConnectionId connection, Milliseconds now);
    /// Ends what has taken too long, and handles delayed requests. Call it at least ten times a second.
    void Tick(Milliseconds now);

    int ClientCount() const { return int(_sessions.size()); }
    int RoomCount() const { return int(_rooms.Count()); }
    Places& GetPlaces() { return _places; }
    /// The client's priority as a Holder: lowest outside of rooms, higher in a room, highest when playing
    /// with others.
    int PriorityOf(ConnectionId connection) const;

  private:
    struct Session {
        Session(ConnectionId id, std::string from, Milliseconds now)
            : connection(id), network(std::move(from)), openedAt(now), allowance(now) {}

        ConnectionId connection;
        std::string network;
        Milliseconds openedAt;
        bool isLoggedIn = false;
        bool packsStreams = false;
        /// Application id and game version. Clients only see rooms of their own world.
        std::string world;
        std::string userId;
        HostedRoom* room = nullptr;
        std::int32_t actorNumber = 0;
        bool hasBetterRoom = false;  // as last reported to the client
        /// For messages outside of rooms.
        Allowance allowance;
        Engine::RateLimit keepAlives{5, 10};
        /// An answer that is held back, to slow down a client that retries at once.
        Engine::Bytes lateAnswer;
        Milliseconds lateAnswerAt = 0;
        /// A request for a room that has just admitted many players from the same network. It will be handled
        /// again.
        Engine::Bytes lateRequest;

        bool IsWaiting() const { return !lateAnswer.empty() || !lateRequest.empty(); }
    };

    /// Runs `work`. Kicks the client if it breaks a rule.
    template <class Work>
    void Attempt(Session& session, Work&& work);
    void ReceiveOrdered(Session& session, Engine::ByteView message);
    void Handle(Session& session, Engine::ByteView message);
    void ReceiveUnreliable(Session& session, Engine::ByteView message);
    void Handle(Session& session, const Wire::Login& request);
    void Handle(Session& session, const Wire::EnterRoom& request);
    void Handle(Session& session, const Wire::EnterRandomRoom& request);
    void Handle(Session& session, const Wire::ReenterRoom& request);
    void Handle(Session& session, const Wire::LeaveRoom& request);
    void Handle(Session& session, const Wire::ClosePlayer& request);

    void Create(Session& session, const Wire::EnterRoom& request);
    void Enter(Session& session, HostedRoom& room, const std::string& nickName, const Texts& expectedUsers,
               bool created);
    /// Called when a player joins. If the same machine seems to have had a place before, marks that one as
    /// loose (see Admissions::LoosePlaces): the place of a player from the same network who was disconnected
    /// soon after joining, before this connection was opened. So a machine cannot fill the rooms by joining
    /// and disconnecting again and again, but a school whose connections all break at once keeps its places.
    void LoosenFormerPlace(const Session& session);

    template <class Message>
    void Answer(const Session& session, const Message& message, Channel channel = Channel::Ordered) {
        _outlet.Send({&session.connection, 1}, Encode(message), channel);
    }
    void Refuse(const Session& session, RoomErrorCode code, const char* text) {
        Answer(session, Wire::RequestFailed{std::int16_t(code), text});
    }
    /// Ends the connection for good: the player loses their place at once.
    void Kick(Session& session, DisconnectCause cause = DisconnectCause::DisconnectByServerLogic);
    /// Makes a place for a new client from that network, possibly at another client's expense. Returns false
    /// if it cannot have one.
    bool EnsureClientSlot(const std::string& network);
    bool EnsureRoomSlot(const std::string& network);
    /// Kicks everybody in the room.
    void End(HostedRoom& room);
    /// Removes a player, connected or not. The room stays, even if it is now empty.
    void FreePlace(HostedRoom& room, std::int32_t player);
    void LeaveRoomOf(Session& session);
    void RemoveEmptyRooms();

    /// The key of a room in the session's world.
    static std::string RoomKey(const Session& session, const std::string& name) {
        return session.world + '\n' + name;
    }
    HostedRoom* FindRoom(const Session& session, const std::string& name);
    /// Returns the rooms of the session's world, the oldest first: searches prefer those.
    std::vector<HostedRoom*> RoomsFor(const Session& session) const;
    /// Whether the player would find another room in which somebody has loaded the match. Of two players who
    /// wait alone, usually only the one in the newer room is sent to the other.
    bool HasBetterRoom(const Session& session, const std::string& filter) const;

    const Limits _limits;
    Outlet& _outlet;
    Milliseconds _now = 0;
    std::map<ConnectionId, Session> _sessions;
    Places _places;
    std::vector<ConnectionId> _waiting;  // those with late requests, in order
    Engine::OrderedMap<std::string, std::unique_ptr<HostedRoom>> _rooms;  // oldest first
};

}  // namespace Realtime
