#pragma once

#include <string>
#include <vector>

#include "realtime/Client.h"

namespace Vornhelm::Tarnwick::Game::State {

/// The vote for the next level, stored in the room's properties. As in `RoomProps`, Write… only adds a value
/// to a table of changes, and reading a missing value throws InvalidOperationError.
class NextLevelVoteProps {
  public:
    static void WriteCandidates(Realtime::Table& changes, const std::vector<std::string>& levelNames);
    static std::vector<std::string> ReadCandidates(const Realtime::Room& room);
    static bool HasCandidate(const Realtime::Room& room, const std::string& levelName);
    static void WriteChosenLevel(Realtime::Table& changes, const std::string& levelName);
    static std::string ReadChosenLevel(const Realtime::Room& room);
};

}  // namespace Vornhelm::Tarnwick::Game::State
