#pragma once

#include <algorithm>
#include <bitset>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>

#include "realtime/LobbyFilter.h"
#include "realtime/codec/Messages.h"
#include "realtime/server/Allowance.h"
#include "realtime/server/EncodedTable.h"
#include "realtime/server/Outlet.h"
#include "realtime/server/Places.h"
#include "realtime/server/RoomPast.h"
#include "realtime/server/Sampler.h"
#include "realtime/sharing/Networks.h"
#include "realtime/sharing/Turns.h"

namespace Realtime {

/// Server time in ms, without the wrap-around of the time stamps.
using Milliseconds = std::uint64_t;

/// A client broke a rule that the client layer keeps: it is thrown out.
class ViolationError : public Engine::ErrorKind<ViolationError> {
    using ErrorKind::ErrorKind;
};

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
/// - The *past* holds what a late joiner needs: see RoomPast.
/// - The *log* holds the last events, for players who return after a lost connection.
class HostedRoom {
  public:
    struct Member {
        explicit Member(Milliseconds now) : allowance(now) {}

        std::int32_t actorNumber = 0;
        std::string userId, nickName;
        std::optional<Places::Seat> seat;
        std::string network;  // where he comes from
        EncodedTable properties;
        std::optional<ConnectionId> connection;  // none while the player is away
        bool packsStreams = false;
        Milliseconds enteredAt = 0;  // later for each absence: it tells how long he has been here in all
        Milliseconds awaySince = 0;
        Milliseconds firstAwayAt = 0;            // 0: he has not been away yet
        bool isLoose = false;                    // see LoosePlaces
        Milliseconds heardAt = 0;                // when he has last said something to the room, or returned
        std::optional<Milliseconds> readySince;  // to lead the match; none while he loads it
        bool isSubstitute = false;               // he has led it in place of a silent master
        std::uint64_t secret = 0;
        std::bitset<256> groups;
        std::uint32_t lastMessage = 0;
        Allowance allowance;
        /// Bytes that he is told when his changes are refused. What goes beyond that he shares with his
        /// network.
        Engine::RateLimit corrections{1 << 10, 16 << 10};
    };

    HostedRoom(const Wire::EnterRoom& request, Places& places, Outlet& outlet);

    // --- Who can come in ---

    bool IsOpen() const { return _isOpen; }
    /// One place for the joiner and one for everybody whom he expects.
    bool HasPlacesFor(const std::string& userId, const Texts& expectedUsers) const {
        return MissingPlaces(userId, expectedUsers) <= LoosePlaces(expectedUsers).size();
    }
    /// Whose place they need for that. To be asked again when he has gone: none when there are enough.
    std::optional<std::int32_t> WhoMustGoFor(const std::string& userId, const Texts& expectedUsers) const;
    bool Suits(const Wire::EnterRandomRoom& request, const std::optional<LobbyFilter>& filter,
               const std::string& userId) const;
    /// Whether searches still bring anybody here.
    bool CanBeFound() const { return _isOpen && _isVisible && HasPlacesFor({}, {}); }
    /// How far its match has come; 0 before it begins.
    std::uint8_t Progress() const;
    /// A random join that looks for rooms of the same lobby and size.
    Wire::EnterRandomRoom SearchForItsLike() const;
    const Member* FindUser(const std::string& userId) const;
    /// Searches do not lead him here any more, until very many others have said the same.
    void HideFrom(const std::string& userId);
    bool IsHiddenFor(const std::string& userId) const { return _hiddenFor.contains(userId); }
    /// Whether a further one from that network may come in now. A newcomer can say much at once, and
    /// everybody tells him the past of the room: who comes again and again must not take up all the others'
    /// time.
    bool LetsInNow(const std::string& network, Milliseconds now) { return _newcomers.Take(network, now); }

    // --- Coming and going. `now` is the server time. ---

    /// Adds a player and answers his request; returns his actor number.
    std::int32_t Enter(const Guest& guest, const std::string& userId, const std::string& nickName,
                       const Texts& expectedUsers, bool created, Milliseconds now);
    /// Gives a returning player his place back; false when it is refused. `replaced` becomes the connection
    /// on which he still seemed to be there.
    bool Reenter(ConnectionId connection, const Wire::ReenterRoom& request, Milliseconds now,
                 std::optional<ConnectionId>& replaced);
    /// The players of that network who went away again at once, before that time, and whose places are not
    /// loose.
    std::vector<Member*> FindBriefVisitors(const std::string& network, Milliseconds before);
    /// His client takes streams packed. To be called when he has come in or come back.
    void PackStreamsOf(std::int32_t actorNumber, bool packs);
    /// The connection ended. The place is kept for the time-to-live.
    void GoAway(std::int32_t actorNumber, Milliseconds now);
    void Leave(std::int32_t actorNumber, Milliseconds now);
    /// Ends what has taken too long: absences, places for those who never come, the silence of a master.
    void Expire(Milliseconds now);

    bool IsEmpty() const { return _members.empty(); }
    std::int32_t ActiveCount() const;
    /// Those of them who have loaded the match.
    std::int32_t ReadyCount() const;
    /// Actor numbers, those of absent players included.
    std::vector<std::int32_t> Players() const;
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
    size_t MissingPlaces(const std::string& userId, const Texts& expectedUsers) const;
    /// Who has a place only until others need it. A handful of connections could fill all matches otherwise.
    /// - Who came and went away again at once, and whose machine seems to have taken another place since.
    /// - Who is silent.
    ///
    /// Whoever is expected keeps his: without him, a place would be kept for him all the same.
    std::vector<std::int32_t> LoosePlaces(const Texts& expectedUsers) const;
    /// He is connected, but has said nothing for longer than any phone needs to load a match.
    bool IsSilent(const Member& member) const;

    struct LoggedEvent {
        std::uint32_t number;
        Receivers receivers;
        Engine::Bytes event;
    };
    /// Somebody for whom a place is kept.
    struct Expected {
        std::string userId;
        std::int32_t by;     // who has named him
        Milliseconds until;  // 0: for as long as the room lasts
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
    /// The master has made objects of the match, and says that it goes on, if he has told its state at all.
    bool HasBegun() const;
    /// A property that searches may ask for.
    Value Listed(const char* key) const;
    /// Others have loaded the match and wait for that, and the master says nothing: one of them shall do it.
    void RelieveSilentMaster();
    void Expect(const Member& by, const Texts& users, bool created);
    /// Keeps no places for these any more.
    template <class Condition>
    void ExpectNoMore(Condition condition);
    Texts ExpectedNames() const;
    Wire::Attendance Present() const { return {_master, ActiveCount()}; }
    void RemoveView(std::int32_t view);

    const std::string _name;
    const std::uint8_t _maxPlayers;
    const Milliseconds _timeToLive;
    const std::string _lobby;
    const Texts _lobbyKeys;
    const bool _isMadeVisible;
    bool _isVisible;
    const bool _isOpen;
    std::map<std::string, Milliseconds> _hiddenFor;  // since when, by user id
    EncodedTable _properties;
    size_t _maxTableSize = 0;  // while the present master leads it
    std::vector<Expected> _expected;
    std::vector<std::unique_ptr<Member>> _members;  // in the order of joining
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
    static constexpr int NewcomersAtOnce = 10;
    Paces _newcomers{1, NewcomersAtOnce};
    Paces _expectations{1.0 / 30, 10};  // places that newcomers have kept for others
    Paces _corrections{64 << 10, 1 << 20};
    std::vector<ConnectionId> _receivers;  // kept for its memory
    Places& _places;
    Outlet& _outlet;
};

}  // namespace Realtime
