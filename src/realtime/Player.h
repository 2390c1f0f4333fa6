#pragma once

#include "realtime/Table.h"

namespace Realtime {

/// A player of a room. As long as the player is in it, all code shares the same object.
class Player {
  public:
    /// The keys for name and user id in a table of all properties.
    static constexpr std::uint8_t NameKey = 255;
    static constexpr std::uint8_t UserIdKey = 253;
    /// How often the player was the best of a round: the only property that the master client writes for
    /// other players.
    static constexpr const char* MvpCountKey = "mvpCount";

    /// Can also create detached players, for example to show those who have left. Takes name and user id from
    /// the table.
    Player(std::int32_t actorNumber, bool isLocal, TableRef properties = nullptr);

    /// Counts up from 1 in the order of joining. It is -1 for the local player outside of rooms.
    std::int32_t ActorNumber() const { return _actorNumber; }
    bool IsLocal() const { return _isLocal; }
    const std::string& Name() const { return _name; }
    const std::string& UserId() const { return _userId; }
    /// Whether the player is disconnected, but still has a place.
    bool IsInactive() const { return _isInactive; }

    /// This client's copy of the player's table. It is never replaced. Direct changes to it are not sent: use
    /// `Client::SetPlayerProperties` for that.
    const TableRef& Properties() const { return _properties; }
    /// Returns a copy of the table that includes name and user id.
    TableRef AllProperties() const;

  private:
    friend class Client;

    std::int32_t _actorNumber;
    bool _isLocal;
    bool _isInactive = false;
    std::string _name, _userId;
    TableRef _properties;
};

/// For sets and maps: players are equal if their actor numbers are.
struct ByActorNumber {
    bool operator()(const PlayerRef& a, const PlayerRef& b) const { return NumberOf(a) < NumberOf(b); }
    static std::int32_t NumberOf(const PlayerRef& player) { return player ? player->ActorNumber() : 0; }
};

}  // namespace Realtime
