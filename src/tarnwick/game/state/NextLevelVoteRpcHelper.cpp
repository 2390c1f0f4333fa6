#include "tarnwick/game/state/NextLevelVoteRpcHelper.h"

#include <algorithm>

#include "tarnwick/game/state/NextLevelVoteProps.h"

namespace Vornhelm::Tarnwick::Game::State {

FIELDS(NextLevelVoteRpcHelper)

// --- Voting ---

void NextLevelVoteRpcHelper::VoteForLevel(const std::string& levelName) {
    if (!_isOpen || _voteSent || _votes.Contains(RoomService::Client().LocalPlayer()->ActorNumber())) return;
    _voteSent = true;
    NetworkView()->CallBuffered(&NextLevelVoteRpcHelper::VoteNextLevelViaServer, levelName);
}

void NextLevelVoteRpcHelper::VoteNextLevelViaServer(const std::string& levelName,
                                                    const Realtime::MessageInfo& info) {
    if (!_isOpen || !NextLevelVoteProps::HasCandidate(RoomService::CurrentRoom(), levelName)) return;
    _votes.Set(info.senderActorNumber, levelName);
    if (_voteReceived) _voteReceived(info.sender, levelName);
}

void NextLevelVoteRpcHelper::StopVoting() {
    if (std::exchange(_stopSent, true)) return;
    NetworkView()->CallBuffered(&NextLevelVoteRpcHelper::StopVotingViaServer);
}

void NextLevelVoteRpcHelper::StopVotingViaServer() {
    _isOpen = false;
}

// --- Counting ---

int NextLevelVoteRpcHelper::CountVotes(const std::string& levelName) const {
    return int(std::ranges::count_if(_votes, [&](const auto& vote) { return vote.second == levelName; }));
}

bool NextLevelVoteRpcHelper::HasLocalVoteFor(const std::string& levelName) const {
    const std::string* const vote = _votes.Find(RoomService::Client().LocalPlayer()->ActorNumber());
    return vote && *vote == levelName;
}

std::vector<std::string> NextLevelVoteRpcHelper::Winners() const {
    std::vector<std::string> winners;
    int most = 0;
    for (const auto& [voter, levelName] : _votes) {
        const int count = CountVotes(levelName);
        if (count > most) winners.clear();
        most = std::max(most, count);
        if (count == most && std::ranges::find(winners, levelName) == winners.end()) {
            winners.push_back(levelName);
        }
    }
    return winners;
}

// --- The network object ---

void NextLevelVoteRpcHelper::PostInitialize(const Realtime::List&) {
    _isOpen = true;
    _stopSent = _voteSent = false;
}

void NextLevelVoteRpcHelper::OnReturnToPool() {
    SceneNetworkBehavior::OnReturnToPool();
    _votes.Clear();
}

const RemoteCalls& NextLevelVoteRpcHelper::GetRemoteCalls() const {
    static const auto& calls =
        *new RemoteCalls{{"VoteNextLevelViaServer", &NextLevelVoteRpcHelper::VoteNextLevelViaServer,
                          CallableBy::Anybody, CallEffect::Lasts},
                         {"StopVotingViaServer", &NextLevelVoteRpcHelper::StopVotingViaServer,
                          CallableBy::Master, CallEffect::Lasts}};
    return calls;
}

}  // namespace Vornhelm::Tarnwick::Game::State
