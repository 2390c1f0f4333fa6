#pragma once

#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/search/RoomRequests.h"
#include "tarnwick/game/state/MatchEndState.h"

namespace Vornhelm::Tarnwick::Game {
class GameMode;
namespace UI::Final {
class WaitForNextGameView;
}
}  // namespace Vornhelm::Tarnwick::Game

namespace Vornhelm::Tarnwick::Game::State {

/// The countdown to the next match. Each client then leaves the room, and all meet in a new one, which the
/// first to arrive creates. After a number of matches in a row, each player searches for a room separately.
class WaitForNextGameState : public MatchEndState, public std::enable_shared_from_this<WaitForNextGameState> {
  public:
    /// Players stay together for `maxSessionId` matches in a row.
    WaitForNextGameState(double duration, int maxSessionId)
        : MatchEndState(duration), _maxSessionId(maxSessionId) {}

    uint8_t Id() const override { return StateIds::WaitForNextGame; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;

    /// Throws InvalidOperationError if the room is not public.
    Realtime::Table CreateStateProperties() override;
    /// The next match ends this state.
    bool IsFinished() override { return false; }

  private:
    enum class MatchmakingStatus { None = 0, InProgress = 1, Canceled = 2, Exception = 3 };
    using Self = std::shared_ptr<WaitForNextGameState>;

    // These continue after the match has closed, so they keep the state alive.
    static Task<> EnterNextMatch(Self self);
    /// Creates the room in which the players of this match meet again, or joins it if it exists. Returns
    /// false if neither is possible.
    static Task<bool> CreateNextRoom(Self self);
    static Task<> FindNextRoom(Self self);
    /// Returns false if the room no longer exists.
    static Task<bool> JoinRoom(Self self, std::string roomId);
    /// Stops the player from entering the next match, so that they can leave.
    static Routine CancelOnExit(Self self);

    void PrepareForMatchmaking();
    void HandleMatchmakingError(const std::exception_ptr& error);

    Ref<GameController> _controller;
    Ref<UI::Final::WaitForNextGameView> _view;
    int _maxSessionId;

    // The next match.
    std::string _region;
    std::vector<std::string> _otherPlayerIds;
    std::string _nextRoomName;
    int _sessionId = 0;
    Level::LevelRef _nextLevel;  // null for any level
    AssetRef<GameMode> _gameMode;
    TriState _sandboxFlag = TriState::None;

    MatchmakingStatus _status = MatchmakingStatus::None;
    CancellationSource _cancellation;
};

}  // namespace Vornhelm::Tarnwick::Game::State
