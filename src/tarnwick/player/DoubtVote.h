#pragma once

#include <cstdint>
#include <map>

namespace Vornhelm::Tarnwick::Player {

/// Whether most players of a match doubt one of them. He himself counts among those who do not: two changed
/// games could else end the lives of the two others in a match of four. One machine can have many players in
/// a match: so those of a network also share one vote, and cannot outvote all others. Where everybody is in
/// one, as in a school, it makes no difference.
class DoubtVote {
  public:
    /// One of the others, with the number of his network.
    void Add(int32_t network, bool doubts) {
        Network& own = _networks[network];
        own.players++;
        own.doubters += doubts;
    }
    bool IsCarried() const {
        int players = 1, doubters = 0;  // he is one of them
        double votes = 0;
        for (const auto& [number, network] : _networks) {
            players += network.players;
            doubters += network.doubters;
            votes += double(network.doubters) / network.players;
        }
        return 2 * doubters > players && 2 * votes > double(_networks.size());
    }

  private:
    struct Network {
        int players = 0, doubters = 0;
    };
    std::map<int32_t, Network> _networks;
};

}  // namespace Vornhelm::Tarnwick::Player
