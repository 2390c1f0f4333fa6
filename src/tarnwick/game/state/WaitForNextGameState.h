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

/// Counts down to the next match. Then each client leaves the room by itself, and all meet again in a new
/// one: whoever comes first makes it. After some matches in a row everybody searches for a room of his own.
class WaitForNextGameState : public MatchEndState, public std::enable_shared_from_this<WaitForNextGameState> {
  public:
    /// Players stay together for less than that many matches.
    WaitForNextGameState(double duration, int maxSessionId)
        : MatchEndState(duration), _maxSessionId(maxSessionId) {}

    uint8_t Id() const override { return StateIds::WaitForNextGame; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;

    /// InvalidOperationError in a room that is not public.
    Realtime::Table CreateStateProperties() override;
    /// The next match ends it.
    bool IsFinished() override { return false; }

  private:
    enum class MatchmakingStatus { None = 0, InProgress = 1, Canceled = 2, Exception = 3 };
    using Self = std::shared_ptr<WaitForNextGameState>;

    // These outlive the controller's frames, so they keep the state.
    static Task<> MoveOn(Self self);
    /// All players of this match in one room. False when there is no place for him any more.
    static Task<bool> CreateNextRoom(Self self);
    static Task<> FindNextRoom(Self self);
    /// False when there is no such room any more.
    static Task<bool> JoinRoom(Self self, std::string roomId);
    /// Lets the player leave; the match stops here for good.
    static Routine CancelOnExit(Self self);

    void PrepareForMatchmaking();
    void HandleMatchmakingError(const std::exception_ptr& error);

    Ref<GameController> _controller;
    Ref<UI::Final::WaitForNextGameView> _view;
    int _maxSessionId;

    // The next match.
    std::string _region;
    std::vector<std::string> _others;
    std::string _nextRoomName;
    int _sessionId = 0;
    Level::LevelRef _nextLevel;  // none: any
    AssetRef<GameMode> _gameMode;
    TriState _sandboxFlag = TriState::None;

    MatchmakingStatus _status = MatchmakingStatus::None;
    CancellationSource _cancellation;
};

}  // namespace Vornhelm::Tarnwick::Game::State
