#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/runtime/RateLimit.h"

/// How the services share what is scarce.
///
/// One machine opens hundreds of connections, so a limit for each of them limits nobody. Everything is shared
/// by *network* first, and inside of a network by connection:
///
/// - what somebody holds (places, rooms, memory): Holders say who gives it back when all is taken;
/// - coming and going: a pace for each network, see Paces;
/// - the processor: Turns.
///
/// Who is alone in his network never feels it. A school behind one address has as much as all others together
/// leave it.
namespace Realtime {

/// What stands for one home or machine: an address, of IPv6 the half that its provider gives.
std::string NetworkOf(const std::string& address);

/// Somebody who holds a part of something scarce.
struct Holder {
    std::string network;
    /// Of those of his network, the one with the lowest worth goes first, and of equals the newest.
    int worth = 0;
    std::size_t amount = 1;
};
/// From this worth on, somebody loses his match, or others do, when he has to give it back.
inline constexpr int PlaysWithOthers = 2;

/// Who has to give back what he holds when nothing is left for a newcomer: somebody of the network that holds
/// most. None when the newcomer's own network would then hold more than that one: he is refused. So he is
/// when a match would end for him, unless that network has more than a tenth of it all. `holders` are all who
/// hold some, the oldest first.
std::optional<std::size_t> FindSurplus(const std::vector<Holder>& holders, const std::string& newcomer);

/// The same for a list of whatever stands for them: connections, rooms.
template <class Owner>
class Holders {
  public:
    /// The oldest first.
    void Add(Owner& owner, Holder holder) {
        _total += holder.amount;
        _owners.push_back(&owner);
        _holders.push_back(std::move(holder));
    }
    /// What they hold together.
    std::size_t Total() const { return _total; }
    /// Takes out who has to give back what he holds; null when nobody has to.
    Owner* TakeSurplus(const std::string& newcomer = {}) {
        const auto found = FindSurplus(_holders, newcomer);
        if (!found) return nullptr;
        const auto at = std::ptrdiff_t(*found);
        Owner* const surplus = _owners[*found];
        _total -= _holders[*found].amount;
        _owners.erase(_owners.begin() + at);
        _holders.erase(_holders.begin() + at);
        return surplus;
    }

  private:
    std::vector<Owner*> _owners;
    std::vector<Holder> _holders;
    std::size_t _total = 0;
};

/// How fast all connections of a network together may do something. Times are in ms.
class Paces {
  public:
    /// As RateLimit.
    Paces(double perSecond, double burst) : _whole(perSecond, burst) {}

    bool Take(const std::string& network, std::uint64_t now, double amount = 1);
    /// Uses up as much as there is, up to this amount.
    void Drain(const std::string& network, std::uint64_t now, double amount);
    /// Nobody has used up any of his.
    bool AreWhole(std::uint64_t now) const;

  private:
    Engine::RateLimit& Of(const std::string& network, std::uint64_t now);

    const Engine::RateLimit _whole;
    std::map<std::string, Engine::RateLimit> _used;  // of those who have used some of theirs
    std::size_t _many = 100;
};

}  // namespace Realtime
