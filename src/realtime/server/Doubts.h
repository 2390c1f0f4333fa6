#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace Realtime {

/// In whose rooms players have found no match.
///
/// Nobody here can tell a match from a room that only looks like one. Who has come into such a room finds
/// out, hides it from himself and searches on. One machine opens dozens of them; so for a while searches take
/// rooms of its whole network last, and who was disappointed himself finds those no more in which it is
/// alone. That costs an honest network little: others still find its rooms.
class Doubts {
  public:
    /// A player of the network `visitor` was disappointed. Many of one network count as one.
    void Add(const std::string& opener, const std::string& visitor, std::uint64_t now) {
        if (opener == visitor) return;
        Forget(now);
        _until[opener][visitor] = now + Memory;
    }
    /// To be called now and then.
    void Forget(std::uint64_t now) {
        for (auto& [opener, visitors] : _until) {
            std::erase_if(visitors, [now](const auto& entry) { return entry.second <= now; });
        }
        std::erase_if(_until, [](const auto& entry) { return entry.second.empty(); });
    }
    /// From how many networks such players came.
    std::size_t About(const std::string& opener) const {
        const auto visitors = _until.find(opener);
        return visitors == _until.end() ? 0 : visitors->second.size();
    }
    /// Whether one of them was of the network `visitor`.
    bool Has(const std::string& opener, const std::string& visitor) const {
        const auto visitors = _until.find(opener);
        return visitors != _until.end() && visitors->second.contains(visitor);
    }

  private:
    static constexpr std::uint64_t Memory = 120'000;  // ms

    std::map<std::string, std::map<std::string, std::uint64_t>> _until;
};

}  // namespace Realtime
