#pragma once

#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Game::State {

/// Counts the votes for the next level: the same ones on all clients, as votes and the end of the vote come
/// to everybody in one order.
class NextLevelVoteRpcHelper : public SceneNetworkBehavior<NextLevelVoteRpcHelper>,
                               public RemoteCallReceiver {
    REFLECTED(NextLevelVoteRpcHelper, SceneNetworkBehavior<NextLevelVoteRpcHelper>)

  public:
    // --- Voting ---

    /// Each player has one vote a match; further ones do nothing.
    void VoteForLevel(const std::string& levelName);
    /// Only the master client's counts.
    void StopVoting();
    bool IsOpen() const { return _isOpen; }
    void SetOpen(bool open) { _isOpen = open; }
    /// Voter and level; the voter is none when he has left.
    using VoteAction = Action<const RoomPlayer&, const std::string&>;
    void SetVoteReceived(VoteAction action) { _voteReceived = std::move(action); }

    // --- Counting ---

    int CountVotes(const std::string& levelName) const;
    bool HasLocalVoteFor(const std::string& levelName) const;
    /// The levels with the most votes; none without any vote.
    std::vector<std::string> Winners() const;

    void OnReturnToPool() override;
    const RemoteCalls& GetRemoteCalls() const override;

  protected:
    /// Not `Initialize`, which any player can bring about.
    void PostInitialize(const Realtime::List&) override;

  private:
    void VoteNextLevelViaServer(const std::string& levelName, const Realtime::MessageInfo& info);
    void StopVotingViaServer();

    /// By the actor numbers of the voters: who leaves keeps his vote.
    OrderedMap<int32_t, std::string> _votes;
    VoteAction _voteReceived;
    bool _isOpen = true;
    bool _stopSent = false;
    bool _voteSent = false;
};

}  // namespace Vornhelm::Tarnwick::Game::State
