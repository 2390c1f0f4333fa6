#pragma once

#include <deque>
#include <optional>
#include <set>

#include "realtime/server/Admissions.h"
#include "realtime/server/Sampler.h"
#include "realtime/server/ViolationError.h"
#include "realtime/sharing/Turns.h"

namespace Realtime {

/// The receivers of an event: all players, all but one, or only one. The fields are actor numbers.
struct Receivers {
    std::int32_t except = 0, only = 0;
    bool Include(std::int32_t actorNumber) const {
        return actorNumber != except && (only == 0 || actorNumber == only);
    }
};

/// A room on the server.
///
/// It handles one message at a time and turns each into at most one event for everybody. Events are
/// numbered, and all clients get them in the same order, so that they end up in the same state.
/// What the sender is not allowed to do is not relayed. If the sender's own copy has already changed, the
/// sender alone gets events that correct it.
///
/// - Admissions decide who may enter.
/// - The *history* contains what late joiners need: see RoomHistory.
/// - The *log* contains the latest events, for players who return after a lost connection.
class HostedRoom {
  public:
    HostedRoom(const Wire::EnterRoom& request, Places& places, Outlet& outlet);

    Admissions& GetAdmissions() { return _admissions; }
    const Admissions& GetAdmissions() const { return _admissions; }

    // --- Joining and leaving. `now` is the server time. ---

    /// Adds a player and answers their request. Returns their actor number.
    std::int32_t Enter(const Guest& guest, const std::string& userId, const std::string& nickName,
                       const Texts& expectedUsers, bool created, Milliseconds now);
    /// Gives returning players their place back. Returns false if it is refused. `replaced` becomes the
    /// connection through which the player still seemed to be present, if any.
    bool Reenter(ConnectionId connection, const Wire::ReenterRoom& request, Milliseconds now,
                 std::optional<ConnectionId>& replaced);
    /// Sets whether the player's client accepts packed streams. Call it when the player has entered or
    /// returned.
    void PackStreamsOf(std::int32_t actorNumber, bool packs);
    /// Called when the connection has ended. The place is kept for the time-to-live.
    void HandleDisconnect(std::int32_t actorNumber, Milliseconds now);
    void Leave(std::int32_t actorNumber, Milliseconds now);
    /// Ends what has taken too long: absences, places for players who never come, the silence of a master.
    void Expire(Milliseconds now);

    bool IsEmpty() const { return _members.empty(); }
    const Members& GetMembers() const { return _members; }
    std::int32_t ActiveCount() const;
    /// The number of active players who have loaded the match.
    std::int32_t ReadyCount() const;
    /// The network that the room belongs to: that of the player who has been here longest.
    const std::string& Network() const { return _members.front()->network; }
    const Member* Find(std::int32_t actorNumber) const;
    /// The master's actor number; 0 while nobody is active.
    std::int32_t Master() const { return _master; }

    // --- Messages from members ---

    void Receive(std::int32_t actorNumber, Wire::MessageId id, Reader& reader, Milliseconds now);
    /// Relays a Stream or a PackedStream. The reader has already passed the first byte.
    void RelayStream(std::int32_t actorNumber, Wire::MessageId id, Reader& reader, Milliseconds now);
    Allowance& AllowanceOf(std::int32_t actorNumber) { return FindMember(actorNumber)->allowance; }

  private:
    /// Describes the room to a player who has just entered.
    Wire::RoomEntered Describe(const Member& joiner) const;

    struct LoggedEvent {
        std::uint32_t number;
        Receivers receivers;
        Engine::Bytes event;
    };

    void Handle(Member& sender, Wire::Properties message);
    void Handle(Member& sender, Wire::NickName message);
    void Handle(Member& sender, Wire::ExpectedUsers message);
    void Handle(Member& sender, Wire::Instantiation message);
    void Handle(Member& sender, Wire::Destruction message);
    void Handle(Member& sender, Wire::Call message);
    void Handle(Member& sender, Wire::Visibility message);
    void Handle(Member& sender, Wire::CallsRemoval message);
    void Handle(Member& sender, Wire::Groups message);

    /// Numbers an event, logs it and sends it. Sender 0 is the room.
    template <class Message>
    const Engine::Bytes& SendEvent(std::int32_t sender, const Message& message, Receivers receivers = {});
    const Engine::Bytes& Deliver(std::uint32_t number, Engine::Bytes event, Receivers receivers);
    void SendNewSamples();
    /// Sends an old event again, to one player only.
    void Repeat(const Engine::Bytes& event, std::int32_t receiver);

    Member* FindMember(std::int32_t actorNumber) { return const_cast<Member*>(Find(actorNumber)); }
    bool IsMaster(const Member& member) const { return member.actorNumber == _master; }
    /// Whether the player controls this view: it is their own, or they are master and there is no active
    /// owner.
    bool Controls(const Member& member, std::int32_t view) const;
    void ChooseMaster();
    /// Changes the master. Whatever the former one has done to the room, others can continue the match: the
    /// room's original visibility is restored, and half of the free space in its table is reserved for later
    /// masters.
    void SetMaster(std::int32_t master);
    /// Replaces a silent master if others have loaded the match: sooner if they are waiting for it to begin,
    /// later if it is running.
    void RelieveSilentMaster();
    void SendExpectedUsers() { SendEvent(0, Wire::ExpectedUsers{_admissions.ExpectedNames()}); }
    Wire::Attendance GetAttendance() const { return {_master, ActiveCount()}; }
    void RemoveView(std::int32_t view);

    const std::string _name;
    const std::uint8_t _maxPlayers;
    const Milliseconds _timeToLive;
    EncodedTable _properties;
    size_t _maxTableSize = 0;  // under the current master
    Members _members;
    std::int32_t _lastActor = 0;
    std::int32_t _master = 0;
    Milliseconds _masterSince = 0;

    Milliseconds _now = 0;
    std::uint32_t _lastEvent = 0;
    std::deque<LoggedEvent> _log;
    size_t _logSize = 0;
    RoomHistory _history;
    std::set<std::int32_t> _viewsOfGroups;  // whose streams go to some of the players only
    Sampler _sampler;
    Admissions _admissions;
    NetworkRateLimits _corrections{64 << 10, 1 << 20};
    std::vector<ConnectionId> _receivers;  // a member so that its memory is reused
    Places& _places;
    Outlet& _outlet;
};

}  // namespace Realtime
