#include "tarnwick/game/state/NextLevelVoteProps.h"

#include <algorithm>

#include "engine/runtime/Error.h"
#include "tarnwick/game/ui/final/NextLevelVotingView.h"

namespace Vornhelm::Tarnwick::Game::State {

namespace {

constexpr const char* CandidatesKey = "voteLevels";
constexpr const char* ChosenLevelKey = "voteResult";
constexpr int MaxLevels = UI::Final::NextLevelVotingView::MaxLevels;

}  // namespace

void NextLevelVoteProps::WriteCandidates(Realtime::Table& changes,
                                         const std::vector<std::string>& levelNames) {
    const Realtime::TableRef candidates = Realtime::MakeTable();
    for (size_t i = 0; i < levelNames.size(); i++) candidates->Set(int32_t(i), levelNames[i]);
    changes.Set(CandidatesKey, candidates);
}

std::vector<std::string> NextLevelVoteProps::ReadCandidates(const Realtime::Room& room) {
    if (!room.properties->Has(CandidatesKey)) {
        throw Engine::InvalidOperationError("the room has no levels to vote for");
    }
    const auto candidates = (*room.properties)[CandidatesKey].As<Realtime::TableRef>();
    std::vector<std::string> names;
    // Limited, because each vote searches this list for its level.
    for (int32_t i = 0; i < MaxLevels && candidates->Has(i); i++)
        names.push_back((*candidates)[i].As<std::string>());
    return names;
}

bool NextLevelVoteProps::HasCandidate(const Realtime::Room& room, const std::string& levelName) {
    if (!room.properties->Has(CandidatesKey)) return false;
    const std::vector<std::string> candidates = ReadCandidates(room);
    return std::ranges::find(candidates, levelName) != candidates.end();
}

void NextLevelVoteProps::WriteChosenLevel(Realtime::Table& changes, const std::string& levelName) {
    changes.Set(ChosenLevelKey, levelName);
}

std::string NextLevelVoteProps::ReadChosenLevel(const Realtime::Room& room) {
    if (!room.properties->Has(ChosenLevelKey)) {
        throw Engine::InvalidOperationError("the room has not chosen its next level");
    }
    return (*room.properties)[ChosenLevelKey].As<std::string>();
}

}  // namespace Vornhelm::Tarnwick::Game::State
