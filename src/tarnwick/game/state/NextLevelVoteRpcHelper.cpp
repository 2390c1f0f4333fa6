#include "tarnwick/game/state/NextLevelVoteRpcHelper.h"

namespace Vornhelm::Tarnwick::Game::State {

FIELDS(NextLevelVoteRpcHelper)

void NextLevelVoteRpcHelper::VoteForLevel(const std::string& levelName) {
    throw NotImplementedError("NextLevelVoteRpcHelper::VoteForLevel");
}
void NextLevelVoteRpcHelper::StopVoting() {
    throw NotImplementedError("NextLevelVoteRpcHelper::StopVoting");
}
int NextLevelVoteRpcHelper::CountVotes(const std::string& levelName) const {
    throw NotImplementedError("NextLevelVoteRpcHelper::CountVotes");
}
bool NextLevelVoteRpcHelper::HasLocalVoteFor(const std::string& levelName) const {
    throw NotImplementedError("NextLevelVoteRpcHelper::HasLocalVoteFor");
}
std::vector<std::string> NextLevelVoteRpcHelper::Winners() const {
    throw NotImplementedError("NextLevelVoteRpcHelper::Winners");
}
void NextLevelVoteRpcHelper::Initialize() {
    throw NotImplementedError("NextLevelVoteRpcHelper::Initialize");
}
void NextLevelVoteRpcHelper::OnReturnToPool() {
    throw NotImplementedError("NextLevelVoteRpcHelper::OnReturnToPool");
}
const RemoteCalls& NextLevelVoteRpcHelper::GetRemoteCalls() const {
    static const auto& calls = *new RemoteCalls{
        {"VoteNextLevelViaServer", &NextLevelVoteRpcHelper::VoteNextLevelViaServer, CallableBy::Anybody},
        {"StopVotingViaServer", &NextLevelVoteRpcHelper::StopVotingViaServer, CallableBy::Master}};
    return calls;
}
void NextLevelVoteRpcHelper::VoteNextLevelViaServer(const std::string& levelName,
                                                    const Realtime::MessageInfo& info) {
    throw NotImplementedError("NextLevelVoteRpcHelper::VoteNextLevelViaServer");
}
void NextLevelVoteRpcHelper::StopVotingViaServer() {
    throw NotImplementedError("NextLevelVoteRpcHelper::StopVotingViaServer");
}

}  // namespace Vornhelm::Tarnwick::Game::State
