#pragma once

#include "realtime/server/HostedRoom.h"
#include "realtime/sharing/Networks.h"

namespace Realtime {

/// All clients and rooms of a server, without the network: messages and the time come in, answers and events
/// go out through the outlet. The same input gives the same output.
class Hall {
  public:
    struct Limits {
        int clients = 500;
        int rooms = 200;
    };

    Hall(Limits limits, Outlet& outlet) : _limits(limits), _outlet(outlet) {}

    /// A client has connected from some network, see NetworkOf. When all places are taken, he gets one of
    /// those who have most, or is closed again.
    /// `packsStreams` is what he has told of himself, see StreamMessages.h.
    void Open(ConnectionId connection, const std::string& network, Milliseconds now,
              bool packsStreams = false);
    /// The connection has ended, in whatever way.
    void Close(ConnectionId connection, Milliseconds now);
    /// A client that sends what no client should is thrown out.
    void Receive(ConnectionId connection, Engine::ByteView message, Channel channel, Milliseconds now);
    /// The same for one who sends more than can be kept until his turn.
    void ThrowOut(ConnectionId connection, Milliseconds now);
    /// Ends what has taken too long. To be called some ten times a second.
    void Tick(Milliseconds now);

    int ClientCount() const { return int(_sessions.size()); }
    int RoomCount() const { return int(_rooms.Count()); }
    Places& GetPlaces() { return _places; }
    /// How much somebody does here, as a Holder: nothing, being in a room, playing with others.
    int WorthOf(ConnectionId connection) const;

  private:
    struct Session {
        Session(ConnectionId id, std::string from, Milliseconds now)
            : connection(id), network(std::move(from)), openedAt(now), allowance(now) {}

        ConnectionId connection;
        std::string network;
        Milliseconds openedAt;
        bool isLoggedIn = false;
        bool packsStreams = false;
        /// Application id and game version: clients only see rooms of their own world.
        std::string world;
        std::string userId;
        HostedRoom* room = nullptr;
        std::int32_t actorNumber = 0;
        bool hasBetterRoom = false;  // as he was told last
        /// For what he says outside of rooms.
        Allowance allowance;
        Engine::RateLimit keepAlives{5, 10};
        /// An answer that is held back, to slow down a client that asks again at once.
        Engine::Bytes lateAnswer;
        Milliseconds lateAnswerAt = 0;
        /// A request for a room that has let in many just now; it is handled again.
        Engine::Bytes lateRequest;

        bool IsWaiting() const { return !lateAnswer.empty() || !lateRequest.empty(); }
    };

    /// Throws out a client that breaks a rule.
    template <class Work>
    void Attempt(Session& session, Work&& work);
    void ReceiveOrdered(Session& session, Engine::ByteView message);
    void Handle(Session& session, Engine::ByteView message);
    void ReceiveLoose(Session& session, Engine::ByteView message);
    void Handle(Session& session, const Wire::Login& request);
    void Handle(Session& session, const Wire::EnterRoom& request);
    void Handle(Session& session, const Wire::EnterRandomRoom& request);
    void Handle(Session& session, const Wire::ReenterRoom& request);
    void Handle(Session& session, const Wire::LeaveRoom& request);
    void Handle(Session& session, const Wire::ClosePlayer& request);

    void Create(Session& session, const Wire::EnterRoom& request);
    void Enter(Session& session, HostedRoom& room, const std::string& nickName, const Texts& expectedUsers,
               bool created);
    /// Of a place that the session's machine seems to have left for the one that it takes now: its network
    /// has opened this connection since. So nobody keeps more places than he has had connections at once; and
    /// a school whose connections all break at the same moment keeps all of its places.
    void LoosenFormerPlace(const Session& session);

    template <class Message>
    void Answer(const Session& session, const Message& message, Channel channel = Channel::Ordered) {
        _outlet.Send({&session.connection, 1}, Encode(message), channel);
    }
    void Refuse(const Session& session, RoomErrorCode code, const char* text) {
        Answer(session, Wire::RequestFailed{std::int16_t(code), text});
    }
    /// Ends the connection for good: the player is out at once.
    void ThrowOut(Session& session, DisconnectCause cause = DisconnectCause::DisconnectByServerLogic);
    /// For a newcomer from there; somebody else may lose his. False: he cannot have one.
    bool MakePlaceFor(const std::string& network);
    bool MakeRoomFor(const std::string& network);
    /// Throws out all who are in it.
    void End(HostedRoom& room);
    /// Of somebody who is there or away. The room stays, even if he was the last one.
    void FreePlace(HostedRoom& room, std::int32_t player);
    void LeaveRoomOf(Session& session);
    void RemoveEmptyRooms();

    /// A room of the session's world.
    static std::string RoomKey(const Session& session, const std::string& name) {
        return session.world + '\n' + name;
    }
    HostedRoom* FindRoom(const Session& session, const std::string& name);
    /// Those of the session's world, the oldest first: so searches take them.
    std::vector<HostedRoom*> RoomsFor(const Session& session) const;
    /// Whether he would find a room in which somebody has loaded the match. For who waits alone it has to be
    /// older than his own, or have more players, or one who has given up his: of two who wait alone, this
    /// sends only one to the other.
    bool HasBetterRoom(const Session& session, const std::string& filter) const;

    const Limits _limits;
    Outlet& _outlet;
    Milliseconds _now = 0;
    std::map<ConnectionId, Session> _sessions;
    Places _places;
    std::vector<ConnectionId> _waiting;  // with late requests, the first one first
    Engine::OrderedMap<std::string, std::unique_ptr<HostedRoom>> _rooms;  // oldest first
};

}  // namespace Realtime
