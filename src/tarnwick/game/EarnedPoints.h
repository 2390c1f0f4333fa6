#pragma once

#include "realtime/RateLimit.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Game {

/// What the others have seen a player earn. Each client writes its own player's counters, and a changed one
/// writes what it likes: it would be the best of each match. So a counter rises here by no more than by what
/// this client has seen. As all see the same kills before the same writes, they agree; the master client
/// ranks the players by it.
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
    /// He has written: what is too much is taken back, in this client's copy of his table. The master client
    /// has the room take it back, too: who joins later believes the room.
    void Check(const RoomPlayer& player, const Realtime::Table& changes);

  private:
    struct Counter {
        int value = 0;
        int earned = 0;  // and not written yet
    };
    Counter& Find(const RoomPlayer& player, const std::string& key);

    std::vector<const char*> _keys{PlayerProps::KillsKey, PlayerProps::AssistsKey, PlayerProps::MvpCountKey};
    bool _hasBegun = false;
    Realtime::RateLimit _corrections{2, 10};
    OrderedMap<std::string, Counter> _counters;
};

}  // namespace Vornhelm::Tarnwick::Game
