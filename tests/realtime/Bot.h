#pragma once

#include <random>

#include "TestPlayer.h"

namespace Realtime::Testing {

/// Plays at random: writes properties, respawns, makes calls on its own and other objects, and runs the room
/// when it is master. After losing the connection, it comes back by itself.
class Bot {
  public:
    Bot(std::unique_ptr<Link> link, const std::string& userId, unsigned seed);

    /// Goes to the room, creates it if it does not exist, and returns to it after a lost connection.
    void Update();
    /// Does something now and then. Call it 100 times a second.
    void Act();
    /// Leaves the room and comes back as a new player.
    void StartAgain() { player->LeaveRoom(); }

    /// What `Differences` compares.
    struct Report {
        std::int32_t actorNumber = 0;
        std::uint64_t joinedAt = 0;  // server time
        /// The views that this client destroyed itself, with the time of the last call that it knew then.
        std::map<std::int32_t, std::uint64_t> destroyed;
        std::map<std::int32_t, std::vector<std::string>> calls;
        std::string state;

        std::string Serialize() const;
        static Report Parse(const std::string& text);
    };
    Report MakeReport() const;

    TestPlayer player;

  private:
    bool Chance(double perSecond) { return std::uniform_real_distribution()(_random) < perSecond / 100; }
    int Number(int below) { return std::uniform_int_distribution(0, below - 1)(_random); }
    void Destroy(View& view);
    void CallOn(View* view);
    void RunRoom();

    std::mt19937 _random;
    TestPlayer::Object* _body = nullptr;
    int _lastCall = 0;
    std::int32_t _actorNumber = 0;
    std::uint64_t _joinedAt = 0;
    std::map<std::int32_t, std::uint64_t> _destroyed;
};

/// Returns what two players in one room should agree on but don't; empty if all is well.
std::string Differences(const Bot::Report& a, const Bot::Report& b);

}  // namespace Realtime::Testing
