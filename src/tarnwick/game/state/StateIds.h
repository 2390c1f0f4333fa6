#pragma once

#include <cstdint>

namespace Vornhelm::Tarnwick::Game::State {

/// The ids under which a room stores the state of its match. They increase during the match; only RoundEnding
/// leads back, to RoundStarting. From Winners on the match is decided, and nobody spawns any more.
struct StateIds {
    static constexpr uint8_t None = 0;  // the match has not begun
    static constexpr uint8_t WaitingForPlayers = 10;
    static constexpr uint8_t Warmup = 11;
    static constexpr uint8_t Starting = 21;
    static constexpr uint8_t Running = 30;

    // Rounds of the defuse mode
    static constexpr uint8_t RoundStarting = 22;
    static constexpr uint8_t RoundRunning = 31;
    static constexpr uint8_t BombPlanted = 40;
    static constexpr uint8_t RoundEnding = 101;

    static constexpr uint8_t Winners = 200;
    static constexpr uint8_t Statistics = 201;
    static constexpr uint8_t LevelUp = 202;
    static constexpr uint8_t Reward = 203;
    static constexpr uint8_t NextLevelVoting = 204;
    static constexpr uint8_t WaitForNextGame = 205;
    static constexpr uint8_t Stop = 255;

    // Searches prefer matches up to LastEarly, and most also accept those up to LastJoinable. Some searches
    // only accept matches that have begun.
    static constexpr uint8_t FirstBegun = 1;
    static constexpr uint8_t LastEarly = 19;
    static constexpr uint8_t LastJoinable = 199;
};

}  // namespace Vornhelm::Tarnwick::Game::State
