#pragma once

#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Game::State {

/// The votes for the next level. All clients count the same ones, because votes and the end of the vote reach
/// everybody in the same order.
class NextLevelVoteRpcHelper : public SceneNetworkBehavior<NextLevelVoteRpcHelper>,
                               public RemoteCallReceiver {
    REFLECTED(NextLevelVoteRpcHelper, SceneNetworkBehavior<NextLevelVoteRpcHelper>)

  public:
    // --- Voting ---

    /// Each player has one vote per match; further calls are ignored.
    void VoteForLevel(const std::string& levelName);
    /// Only has an effect if the master client calls it.
    void StopVoting();
    bool IsOpen() const { return _isOpen; }
    void SetOpen(bool open) { _isOpen = open; }
    /// The voter and the level. The voter is null if they have left.
    using VoteAction = Action<const RoomPlayer&, const std::string&>;
    void SetVoteReceived(VoteAction action) { _voteReceived = std::move(action); }

    // --- Counting ---

    int CountVotes(const std::string& levelName) const;
    bool HasLocalVoteFor(const std::string& levelName) const;
    /// Returns the levels with the most votes; none if nobody has voted.
    std::vector<std::string> Winners() const;

    void OnReturnToPool() override;
    const RemoteCalls& GetRemoteCalls() const override;

  protected:
    /// Opens the vote. This is not done in `Initialize`, which any player can trigger.
    void PostInitialize(const Realtime::List&) override;

  private:
    void VoteNextLevelViaServer(const std::string& levelName, const Realtime::MessageInfo& info);
    void StopVotingViaServer();

    /// By the voters' actor numbers, so that the votes of players who leave still count.
    OrderedMap<int32_t, std::string> _votes;
    VoteAction _voteReceived;
    bool _isOpen = true;
    bool _stopSent = false;
    bool _voteSent = false;
};

}  // namespace Vornhelm::Tarnwick::Game::State
