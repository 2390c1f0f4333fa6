#pragma once

#include <deque>
#include <optional>
#include <set>

#include "realtime/server/Admissions.h"
#include "realtime/server/Sampler.h"
#include "realtime/server/ViolationError.h"
#include "realtime/sharing/Turns.h"

namespace Realtime {

/// Who does not get an event, or who alone gets it; actor numbers.
struct Receivers {
    std::int32_t except = 0, only = 0;
    bool Include(std::int32_t actorNumber) const {
        return actorNumber != except && (only == 0 || actorNumber == only);
    }
};

/// A room on the server.
///
/// It handles one message at a time and turns each into at most one event. Events have numbers; all clients
/// get the same events in the same order, so that they end up with the same state. What the sender may not do
/// is not passed on; where his own copy has already changed, he alone gets an event that sets it right.
///
/// - Admissions say who comes in.
/// - The *past* holds what a late joiner needs: see RoomPast.
/// - The *log* holds the last events, for players who return after a lost connection.
class HostedRoom {
  public:
    HostedRoom(const Wire::EnterRoom& request, Places& places, Outlet& outlet);

    Admissions& GetAdmissions() { return _admissions; }
    const Admissions& GetAdmissions() const { return _admissions; }

    // --- Coming and going. `now` is the server time. ---

    /// Adds a player and answers his request; returns his actor number.
    std::int32_t Enter(const Guest& guest, const std::string& userId, const std::string& nickName,
                       const Texts& expectedUsers, bool created, Milliseconds now);
    /// Gives a returning player his place back; false when it is refused. `replaced` becomes the connection
    /// on which he still seemed to be there.
    bool Reenter(ConnectionId connection, const Wire::ReenterRoom& request, Milliseconds now,
                 std::optional<ConnectionId>& replaced);
    /// His client takes streams packed. To be called when he has come in or come back.
    void PackStreamsOf(std::int32_t actorNumber, bool packs);
    /// The connection ended. The place is kept for the time-to-live.
    void GoAway(std::int32_t actorNumber, Milliseconds now);
    void Leave(std::int32_t actorNumber, Milliseconds now);
    /// Ends what has taken too long: absences, places for those who never come, the silence of a master.
    void Expire(Milliseconds now);

    bool IsEmpty() const { return _members.empty(); }
    const Members& GetMembers() const { return _members; }
    std::int32_t ActiveCount() const;
    /// Those of them who have loaded the match.
    std::int32_t ReadyCount() const;
    /// To whose network the room belongs: that of the player who has been here longest.
    const std::string& Network() const { return _members.front()->network; }
    const Member* Find(std::int32_t actorNumber) const;
    /// His actor number; 0 while nobody is active.
    std::int32_t Master() const { return _master; }

    // --- Messages of members ---

    void Receive(std::int32_t actorNumber, Wire::MessageId id, Reader& reader, Milliseconds now);
    /// A Stream or a PackedStream; the reader stands behind its first byte.
    void RelayStream(std::int32_t actorNumber, Wire::MessageId id, Reader& reader, Milliseconds now);
    Allowance& AllowanceOf(std::int32_t actorNumber) { return FindMember(actorNumber)->allowance; }

  private:
    /// The room as it is told to somebody who has just come in.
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
    const Engine::Bytes& Order(std::int32_t sender, const Message& message, Receivers receivers = {});
    const Engine::Bytes& Deliver(std::uint32_t number, Engine::Bytes event, Receivers receivers);
    void TellNewSamples();
    /// Sends an old event again, to one player only.
    void Repeat(const Engine::Bytes& event, std::int32_t receiver);

    Member* FindMember(std::int32_t actorNumber) { return const_cast<Member*>(Find(actorNumber)); }
    bool IsMaster(const Member& member) const { return member.actorNumber == _master; }
    /// The player decides for this view: it is his, or he is master and there is no active owner.
    bool Controls(const Member& member, std::int32_t view) const;
    void ChooseMaster();
    /// What a former one has done to the room keeps nobody from going on with the match: newcomers find it
    /// again, and of the space that was free in its table, half is left.
    void SetMaster(std::int32_t master);
    /// Others have loaded the match and wait for that, and the master says nothing: one of them shall do it.
    void RelieveSilentMaster();
    void TellWhoIsExpected() { Order(0, Wire::ExpectedUsers{_admissions.ExpectedNames()}); }
    Wire::Attendance Present() const { return {_master, ActiveCount()}; }
    void RemoveView(std::int32_t view);

    const std::string _name;
    const std::uint8_t _maxPlayers;
    const Milliseconds _timeToLive;
    EncodedTable _properties;
    size_t _maxTableSize = 0;  // while the present master leads it
    Members _members;
    std::int32_t _lastActor = 0;
    std::int32_t _master = 0;
    Milliseconds _masterSince = 0;

    Milliseconds _now = 0;
    std::uint32_t _lastEvent = 0;
    std::deque<LoggedEvent> _log;
    size_t _logSize = 0;
    RoomPast _past;
    std::set<std::int32_t> _viewsOfGroups;  // whose streams go to a part of the players
    Sampler _sampler;
    Admissions _admissions;
    Paces _corrections{64 << 10, 1 << 20};
    std::vector<ConnectionId> _receivers;  // kept for its memory
    Places& _places;
    Outlet& _outlet;
};

}  // namespace Realtime
