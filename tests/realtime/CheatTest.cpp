#include <gtest/gtest.h>

#include <chrono>
#include <iostream>
#include <thread>

#include "LossyRelay.h"
#include "TestPlayer.h"
#include "realtime/Server.h"

using namespace Realtime;
using namespace Realtime::Testing;
using namespace Realtime::Wire;

namespace {

/// A modified client. It speaks the protocol but ignores all of its limits, and whenever it is kicked, it
/// returns at once as somebody else.
class Cheat {
  public:
    explicit Cheat(std::uint16_t port) : _port(port) { _link->Open("127.0.0.1", _port); }

    void Update(const std::function<void(Cheat&)>& act) {
        LinkEvent event;
        while (_link->Poll(event)) {
            if (event.kind == LinkEvent::Kind::Closed) {
                _isInRoom = false;
                _link->Open("127.0.0.1", _port);
            } else if (event.kind == LinkEvent::Kind::Opened) {
                _link->Send(Encode(Login{.gameVersion = "1", .userId = "cheat " + std::to_string(++visits)}),
                            Channel::Ordered);
            } else if (const auto id = MessageId(event.message[0]); id == MessageId::LoggedIn) {
                _link->Send(Encode(EnterRoom{.name = "room"}), Channel::Ordered);
            } else if (id == MessageId::RoomEntered) {
                Reader reader(Engine::ByteView(event.message).subspan(1));
                body = ReadMessage<RoomEntered>(reader).actorNumber * MaxViewIds + 1;
                _isInRoom = true;
                _lastNumber = 0;
                Say(Instantiation{.view = body, .data = Encode(List())});
            }
        }
        if (_isInRoom) act(*this);
    }
    template <class Message>
    void Say(const Message& message) {
        _link->Send(Encode(MessageHeader{++_lastNumber}, message), Channel::Ordered);
    }
    void Stream(size_t size) {
        Writer writer;
        writer(MessageId::Stream, StreamHeader{.view = body, .sequence = ++_lastItem});
        writer.WriteList({1, Engine::Bytes(size)});
        _link->Send(writer.Take(), Channel::Unreliable);
    }

    int visits = 0;
    std::int32_t body = 0;

  private:
    const std::uint16_t _port;
    std::unique_ptr<Link> _link = MakeNetworkLink();
    bool _isInRoom = false;
    std::uint32_t _lastNumber = 0, _lastItem = 0;
};

/// Nine players who shoot at each other over a bad network. Measures how long their calls take to reach all
/// of them.
class Match {
  public:
    static constexpr size_t PlayerCount = 9;

    Match() {
        _relay.Start(server.Port());
        for (size_t i = 0; i < PlayerCount; ++i) {
            _players.push_back(std::make_unique<TestPlayer>(MakeNetworkLink(), std::to_string(i)));
            _players[i]->client.settings.port = _relay.Port(i);
            _players[i]->client.ConnectUsingSettings("1");
        }
        WaitUntilAll(&Client::IsConnected);
        for (const auto& player : _players) {
            player->client.JoinOrCreateRoom("room", {.playerTimeToLive = 25000}, {});
        }
        WaitUntilAll(&Client::InRoom);
        for (const auto& player : _players) {
            if (player->client.IsMaster()) player->MakeForRoom("Manager");
            _bodies.push_back(player->Make("Body"));
            _bodies.back()->SetStreaming(true);
        }
        Run(500, [] {});
    }

    void Run(int ms, const std::function<void()>& besides) {
        for (const double end = Now() + ms; Now() < end;) {
            for (const auto& player : _players) player->client.Update();
            besides();
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
        }
    }

    /// Lets them play. Returns how long each call took to reach each player, in ms.
    std::vector<double> Play(int ms, const std::function<void()>& besides) {
        std::vector<double> delays;
        double next = 0;
        size_t shooter = 0;
        const auto shoot = [&] {
            besides();
            if (Now() < next) return;
            next = Now() + 25;  // each player shoots about four times a second
            shooter = (shooter + 1) % PlayerCount;
            TestPlayer::Object* body = _bodies[(shooter + 1) % PlayerCount];
            View* victim = _players[shooter]->Find(body->ViewId());
            if (victim) _players[shooter]->client.Call(*victim, "Hit", {Now()});
        };
        for (const auto& player : _players) {
            player->heard = [&](const List& arguments) {
                if (arguments.at(0).Is<double>()) delays.push_back(Now() - arguments[0].As<double>());
            };
        }
        Run(ms, shoot);
        Run(1000, besides);
        for (const auto& player : _players) player->heard = nullptr;
        return delays;
    }
    int LostPlayers() const {
        return int(std::ranges::count_if(_players, [](const auto& player) {
            return !player->client.InRoom() || player->Has(RoomCallbackKind::ConnectionFailed);
        }));
    }

    Realtime::Server server{{.port = 0}};

  private:
    void WaitUntilAll(bool (Client::*state)() const) {
        const auto has = [&](const auto& player) { return (player->client.*state)(); };
        for (const double end = Now() + 30'000; !std::ranges::all_of(_players, has); Run(5, [] {})) {
            if (Now() > end) throw Engine::InvalidOperationError("not all players have arrived");
        }
    }
    static double Now() {
        const auto time = std::chrono::steady_clock::now().time_since_epoch();
        return std::chrono::duration<double, std::milli>(time).count();
    }

    LossyRelay _relay{PlayerCount, {.delay = 100, .jitter = 10, .loss = 0.05}};
    std::vector<std::unique_ptr<TestPlayer>> _players;
    std::vector<TestPlayer::Object*> _bodies;
};

/// Returns the delay that only one in a hundred exceeds, or another percentile.
double Percentile(std::vector<double> delays, double share = 0.99) {
    if (delays.empty()) return 1e9;
    std::ranges::sort(delays);
    return delays[size_t(double(delays.size()) * share)];
}

// The tenth player does the worst possible: first, it exceeds the limits and is kicked again and again. Then,
// it sends a lot without being kicked.
TEST(Cheats, DoNotRuinTheMatchForAnybody) {
    Match match;
    std::vector<double> without, with;
    Cheat cheat(match.server.Port());
    const Engine::Bytes much = Encode(List{std::string(32'000, 'x')}), little = Encode(List{1});
    const std::function<void(Cheat&)> attacks[] = {
        [&](Cheat& self) {
            for (int i = 0; i < 3; ++i) self.Say(Call{1, i == 0, "Noise", much});
        },
        [&](Cheat& self) { self.Say(Instantiation{.view = ++self.body, .data = much}); },
        [&, count = 0](Cheat& self) mutable {
            if (++count % 2 == 0) self.Say(Call{self.body, false, "Noise", little});
            self.Stream(8'000);
        },
    };
    const auto isSlower = [&] {
        with.clear(), without.clear();
        for (const auto& attack : attacks) {
            // Measure both in turn, because the load of the machine changes all the time.
            std::ranges::copy(match.Play(2000, [] {}), std::back_inserter(without));
            std::ranges::copy(match.Play(4000, [&] { cheat.Update(attack); }), std::back_inserter(with));
            EXPECT_EQ(match.LostPlayers(), 0);
        }
        std::cout << "calls take " << Percentile(with, 0.5) << " ms, 99 % of them below " << Percentile(with)
                  << " ms; without the cheater " << Percentile(without, 0.5) << " and " << Percentile(without)
                  << " ms\n";
        // With or without the cheater, the two percentiles are about 210 and 350 ms.
        return Percentile(with, 0.5) > Percentile(without, 0.5) + 100 ||
               Percentile(with) > Percentile(without) + 500;
    };
    // Delays from a busy machine are random. Those from the cheater would repeat.
    EXPECT_FALSE(isSlower() && isSlower() && isSlower());
    EXPECT_GT(cheat.visits, 3);
}

}  // namespace
