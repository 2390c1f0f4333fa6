#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/runtime/RateLimit.h"

/// How the services share limited resources.
///
/// One machine can open hundreds of connections, so a limit for each of them would limit nobody. Everything
/// is shared by *network*:
///
/// - what clients hold (places, rooms, memory): Holders decide who gives it back when everything is taken;
/// - joining rooms, creating accounts and the like: each network has a rate limit, see NetworkRateLimits;
/// - the processor: by network, and within a network by connection; see Turns.
///
/// Players who are alone in their network hardly notice. A school behind one address can hold whatever the
/// others don't need.
namespace Realtime {

/// Returns what identifies one home or machine: the address, or for IPv6 the half of it that the provider
/// assigns.
std::string NetworkOf(const std::string& address);

/// Somebody who holds a part of a limited resource.
struct Holder {
    std::string network;
    /// Within a network, the holder with the lowest priority goes first; among equals, the newest.
    int priority = 0;
    std::size_t amount = 1;
};
/// From this priority on, giving back the resource ends a match for the holder or for others.
inline constexpr int PriorityInMatch = 2;

/// Returns who has to give back their part when nothing is left for a newcomer: somebody from the network
/// that holds the most. Returns nullopt if the newcomer must be refused instead, because
///
/// - the newcomer's own network would then hold more than that one, or
/// - a match would end, and that network holds at most ten parts or a tenth of everything.
///
/// `holders` must contain all holders, the oldest first.
std::optional<std::size_t> FindSurplus(const std::vector<Holder>& holders, const std::string& newcomer);

/// Applies `FindSurplus` to a list of connections or rooms.
template <class Owner>
class Holders {
  public:
    /// Add the oldest first.
    void Add(Owner& owner, Holder holder) {
        _total += holder.amount;
        _owners.push_back(&owner);
        _holders.push_back(std::move(holder));
    }
    /// The sum of all amounts.
    std::size_t Total() const { return _total; }
    /// Removes and returns the owner who has to give back their part, or returns null if nobody has to.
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

/// Limits how fast all connections of a network together may do something. Times are in ms.
class NetworkRateLimits {
  public:
    /// The parameters are those of RateLimit.
    NetworkRateLimits(double perSecond, double burst) : _whole(perSecond, burst) {}

    bool Take(const std::string& network, std::uint64_t now, double amount = 1);
    /// Uses up what is left, but at most this amount.
    void Drain(const std::string& network, std::uint64_t now, double amount);
    /// Whether all networks have their full allowance.
    bool AreWhole(std::uint64_t now) const;

  private:
    Engine::RateLimit& Of(const std::string& network, std::uint64_t now);

    const Engine::RateLimit _whole;
    std::map<std::string, Engine::RateLimit> _used;  // networks that have used some of their allowance
    std::size_t _pruneSize = 100;
};

}  // namespace Realtime
