#pragma once

#include <cstdint>
#include <map>

namespace Vornhelm::Tarnwick::Player {

/// Whether most of the others doubt a player. One machine can have many players in a match: so those of a
/// network also share one vote, and cannot outvote all others. Where everybody is in one, as in a school, it
/// makes no difference.
class DoubtVote {
  public:
    /// One of the others, with the number of his network.
    void Add(int32_t network, bool doubts) {
        Network& own = _networks[network];
        own.players++;
        own.doubters += doubts;
    }
    bool IsCarried() const {
        constexpr int fewest = 2;  // a single one could kill whom he likes
        int players = 0, doubters = 0;
        double votes = 0;
        for (const auto& [number, network] : _networks) {
            players += network.players;
            doubters += network.doubters;
            votes += double(network.doubters) / network.players;
        }
        return doubters >= fewest && 2 * doubters > players && 2 * votes > double(_networks.size());
    }

  private:
    struct Network {
        int players = 0, doubters = 0;
    };
    std::map<int32_t, Network> _networks;
};

}  // namespace Vornhelm::Tarnwick::Player
