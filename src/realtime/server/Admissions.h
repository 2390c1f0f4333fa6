#pragma once

#include <map>
#include <optional>

#include "realtime/LobbyFilter.h"
#include "realtime/codec/Messages.h"
#include "realtime/server/Member.h"
#include "realtime/server/RoomHistory.h"
#include "realtime/sharing/Networks.h"

namespace Realtime {

/// Decides who may enter a room: for whom there is a place, whom searches lead here, and how quickly new
/// players follow each other.
class Admissions {
  public:
    /// Uses the room's players, properties and history, which must outlive this object.
    Admissions(const Wire::EnterRoom& creation, const Members& members, const EncodedTable& properties,
               const RoomHistory& history);
    Admissions(const Admissions&) = delete;

    // --- Places ---

    bool IsOpen() const { return _isOpen; }
    /// Returns the member with this user id, or null.
    const Member* FindUser(const std::string& userId) const;
    /// Whether there are places for the joining player and everybody they expect.
    bool HasPlacesFor(const std::string& userId, const Texts& expectedUsers, Milliseconds now) const;
    /// Returns the player whose place must be freed for that, or nullopt if there are enough places. Call it
    /// again after freeing one.
    std::optional<std::int32_t> FindPlayerToRemove(const std::string& userId, const Texts& expectedUsers,
                                                   Milliseconds now) const;
    /// Returns the players of a network who were disconnected soon after joining, before the given time, and
    /// whose places are not loose yet.
    std::vector<Member*> FindBriefVisitors(const std::string& network, Milliseconds before) const;
    /// Whether another player from that network may enter now. New players can send a lot at once, and each
    /// is sent the room's history: players who keep coming back must not use up everybody else's time.
    bool TryAdmit(const std::string& network, Milliseconds now) { return _newcomers.Take(network, now); }

    // --- Expected players, for whom places are kept. A result of true means that some were removed. ---

    Texts ExpectedNames() const;
    void Expect(const Member& by, const Texts& users, bool isCreator, Milliseconds now);
    bool StopExpecting(const std::string& userId);
    bool ClearExpectedUsers();
    /// Called when a player leaves for good. After a short visit, the players whom they expected are no
    /// longer expected either.
    bool ForgetVisitor(Member& visitor, Milliseconds now);
    /// Removes expected players who have not come in time.
    bool Expire(Milliseconds now);

    // --- Searches ---

    bool Suits(const Wire::EnterRandomRoom& request, const std::optional<LobbyFilter>& filter,
               const std::string& userId, Milliseconds now) const;
    /// Whether the room is open and visible and has a free place, so that searches can lead here.
    bool CanBeFound(Milliseconds now) const { return _isOpen && _isVisible && HasPlacesFor({}, {}, now); }
    /// Returns a request for a random room of the same lobby and size.
    Wire::EnterRandomRoom MakeSimilarRoomRequest() const;
    /// Whether searches can query this property.
    bool IsListed(const char* key) const;
    /// The progress of the match; 0 before it begins.
    std::uint8_t Progress() const;
    /// Whether the master has created the match's objects and, if the match publishes its state, started it.
    bool HasBegun() const;

    void SetVisible(bool isVisible) { _isVisible = isVisible; }
    /// Restores the visibility that the room was created with.
    void ResetVisibility() { _isVisible = _isMadeVisible; }
    /// Hides the room from this user's searches until the match has progressed, or until it has been hidden
    /// from very many others.
    void HideFrom(const std::string& userId, Milliseconds now);
    void ShowTo(const std::string& userId) { _hiddenFor.erase(userId); }
    bool IsHiddenFor(const std::string& userId) const;

  private:
    struct Expected {
        std::string userId;
        std::int32_t by;     // the player who expects this user
        Milliseconds until;  // 0 for no time limit
    };

    size_t MissingPlaces(const std::string& userId, const Texts& expectedUsers) const;
    /// Returns the places that players only keep until others need them. Otherwise, a handful of connections
    /// could fill all matches. These are the places of:
    /// - players who were disconnected right after joining, and whose machine seems to have taken another
    ///   place since;
    /// - players who are silent.
    ///
    /// Players in `expectedUsers` keep theirs: if they lost it, another one would be reserved for them.
    std::vector<std::int32_t> LoosePlaces(const Texts& expectedUsers, Milliseconds now) const;
    Value Listed(const char* key) const;

    const std::uint8_t _maxPlayers;
    const std::string _lobby;
    const Texts _lobbyKeys;
    const bool _isOpen, _isMadeVisible;
    bool _isVisible;
    struct Hiding {
        Milliseconds since;
        std::uint8_t progress;  // of the match at that time
    };
    std::map<std::string, Hiding> _hiddenFor;  // by user id
    std::vector<Expected> _expected;
    static constexpr int NewcomersAtOnce = 10;
    NetworkRateLimits _newcomers{1, NewcomersAtOnce};
    NetworkRateLimits _expectations{1.0 / 30, 10};  // places that new players reserve for others

    const Members& _members;
    const EncodedTable& _properties;
    const RoomHistory& _history;
};

}  // namespace Realtime
