#pragma once

#include "realtime/RateLimit.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Game {

/// What the others have seen a player earn. Each client writes its own player's counters, and a changed one
/// writes what it likes: it would be the best of each match. So a counter rises here by no more than by what
/// this client has seen. As all see the same kills before the same writes, they agree; the master client
/// ranks the players by it.
///
/// The master client writes into the tables of others, too. A changed one could leave them without points,
/// and without the experience that these bring. So he takes away nothing that this client has seen somebody
/// earn, and gives its own player nothing but the MVP count.
class EarnedPoints {
  public:
    /// A counter that is judged: a key of PlayerProps. Kills, assists and the MVP count are in any mode.
    void Include(const char* key) { _keys.push_back(key); }
    /// From now on this client sees all. What the tables say now is believed, and a few points more: they may
    /// still be on their way.
    void Begin(const RoomPlayers& players);

    /// The match begins anew, and nobody has any.
    void Reset(const RoomPlayers& players);

    /// A player will write so much more under that key.
    void Earn(const RoomPlayer& player, const char* key, int amount);
    /// His table has changed, by that writer or by nobody else's: what is wrong is set right, in this
    /// client's copy of it. For the room, the master client does so, and each client for its own player: who
    /// joins later believes the room.
    void Check(const RoomPlayer& player, const Realtime::Table& changes, const RoomPlayer& writer);

  private:
    struct Counter {
        int value = 0;
        int earned = 0;  // and not written yet
        int seen = 0;    // of the value: what this client has seen him earn; for others
    };
    Counter& Find(const RoomPlayer& player, const std::string& key);

    std::vector<const char*> _keys{PlayerProps::KillsKey, PlayerProps::AssistsKey, PlayerProps::MvpCountKey};
    bool _hasBegun = false;
    Realtime::RateLimit _corrections{2, 10};
    OrderedMap<std::string, Counter> _counters;
};

}  // namespace Vornhelm::Tarnwick::Game
