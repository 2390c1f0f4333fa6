#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// What keeps one client from taking all of a service for itself.
namespace Servers {

/// For limits of speed: ms since some moment.
std::uint64_t SteadyTime();

/// Makes a client wait for as long as others should have had the service for themselves: he pays for the time
/// that he has cost.
class Toll {
  public:
    using Clock = std::chrono::steady_clock;

    /// `price`: how many times as long it takes until the client may cost as much again. After a pause, a
    /// second's worth comes free.
    explicit Toll(int price) : _price(price) {}

    /// Takes the processor time that the work needs on this thread; who only waits for others pays nothing.
    template <class Work>
    void ChargeFor(Work&& work) {
        const auto start = ThreadTime();
        work();
        Charge(ThreadTime() - start);
    }
    void Charge(Clock::duration cost);

    /// When the next message of the client may be taken.
    Clock::time_point PaidAt() const { return _paidAt; }

  private:
    static Clock::duration ThreadTime();

    int _price;
    Clock::time_point _paidAt;
};

/// What stands for one home or machine: an address, of IPv6 the half that its provider gives.
std::string NetworkOf(const std::string& address);

/// So many places belong to a network for sure. More are taken back when all are taken and others come.
constexpr int PlacesPerNetwork = 100;

/// Which connection has to go for a newcomer when all places are taken; none: he is refused. `networks` are
/// those of all connections, oldest first.
std::optional<std::size_t> FindSurplus(const std::vector<std::string>& networks, const std::string& newcomer,
                                       int placesPerNetwork = PlacesPerNetwork);

}  // namespace Servers
