#pragma once

#include "realtime/Table.h"

namespace Realtime {

/// A player of a room. While he is in it, there is one object for him, which everybody shares.
class Player {
  public:
    /// The keys under which name and user id stand in a table of all properties.
    static constexpr std::uint8_t NameKey = 255;
    static constexpr std::uint8_t UserIdKey = 253;
    /// In his own table: how often he was the best one. The master client counts it; nobody but himself
    /// writes anything else there.
    static constexpr const char* MvpCountKey = "mvpCount";

    /// Also makes detached players, who stay valid after the real ones have left: name and user id are taken
    /// from the table.
    Player(std::int32_t actorNumber, bool isLocal, TableRef properties = nullptr);

    /// Counts up from 1 in the order of joining; -1 for the local player outside of rooms.
    std::int32_t ActorNumber() const { return _actorNumber; }
    bool IsLocal() const { return _isLocal; }
    const std::string& Name() const { return _name; }
    const std::string& UserId() const { return _userId; }
    /// The connection is lost, but the place is kept.
    bool IsInactive() const { return _isInactive; }

    /// This client's copy of the player's table. It is never replaced; what is written here directly stays
    /// here. `Client::SetPlayerProperties` tells the others.
    const TableRef& Properties() const { return _properties; }
    /// A copy of the table with name and user id.
    TableRef AllProperties() const;

  private:
    friend class Client;

    std::int32_t _actorNumber;
    bool _isLocal;
    bool _isInactive = false;
    std::string _name, _userId;
    TableRef _properties;
};

/// For sets and maps: players are the same when their actor numbers are.
struct ByActorNumber {
    bool operator()(const PlayerRef& a, const PlayerRef& b) const { return NumberOf(a) < NumberOf(b); }
    static std::int32_t NumberOf(const PlayerRef& player) { return player ? player->ActorNumber() : 0; }
};

}  // namespace Realtime
