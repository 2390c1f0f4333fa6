#pragma once

#include "tarnwick/game/PlayerAttributes.h"
#include "tarnwick/game/search/RoomRequests.h"
#include "tarnwick/room/RoomCallbacks.h"

namespace Vornhelm::Tarnwick::Level {
class LevelDefinition;
}

namespace Vornhelm::Tarnwick::Game {

class GameController;
class GameMode;
class LevelLoadingView;
class ReconnectDialog;

/// The way into a match, and the only way out of one. It lives in the Game scene, which it loads itself: call
/// `StartGame` from a room. It calls the exit handler once the room has been left.
class GameManager : public RoomBehavior {
    REFLECTED(GameManager, RoomBehavior)

  public:
    /// Called exactly once, when the player leaves a match and does not enter a next one. Receives whether
    /// the match was played to its end (also true if its scene could not load), and what went wrong, if
    /// anything did.
    using ExitHandler = Action<bool, const std::optional<std::string>&>;

    // --- Entering and accessing a match ---

    /// Loads the Game scene, the room's level and its mode, then starts the match. The room's messages are
    /// held back until the level has loaded.
    static void StartGame(PlayerAttributes attributes, ExitHandler exitHandler);
    /// Starts the current room's match with the same player. Throws ArgumentNullError if the player has left
    /// the match.
    static void RestartGame();
    /// Does the same. Called when the room's level is no longer the one that was loaded.
    void ReloadGame() { RestartGame(); }

    /// Throws InvalidOperationError if no match is loaded.
    static Ref<GameManager> Instance();
    static bool HasInstance();

    // --- During the match ---

    /// Only public matches grant experience and rewards.
    bool IsPublic() const { return _access == RoomAccess::Public; }
    /// Shows a countdown of 20 seconds while trying to return to the room. If this succeeds, the controller's
    /// state machine is restarted; otherwise, the player leaves the match.
    void Reconnect();
    /// Takes the player to another match of the same mode, or to a new one.
    void JoinAnotherMatch();
    /// Called when the master client is silent and the match cannot go on. Takes the player from a public
    /// match to another one, and ends any other match with an error.
    void LeaveStalledMatch();
    /// Ends the match with an error if a search takes too long, counted from this call.
    void StartSearchTimeout();

    // --- Leaving the match ---

    /// The other exits call this. A second call joins the first one, and adds its reason if there was none.
    Task<> ExitAsync(bool gameFinished, std::optional<std::string> withError);
    void Exit(bool gameFinished);
    /// Called when the match has ended by itself.
    void FinishGame() { Exit(true); }
    void ExitWithError(const std::string& message);
    /// Asks the player to confirm. Returns true if the player has left.
    Task<bool> ConfirmExitAsync();
    void ConfirmExit();
    /// Adds a routine that runs to its end before the room is left. Routines run in the order of the calls.
    void AddExitRoutine(Routine routine);

  protected:
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    /// Ends the match if its scene cannot load: then `former` is still open.
    static Task<> ExitIfSceneFails(std::shared_ptr<Scene> former);
    static void ApplyAttributes(const PlayerAttributes& attributes);
    Routine EnterRoutine();
    Routine LoadLevelRoutine();
    Routine UnloadMenuRoutine();
    Routine ActivateRoutine();
    /// Calls LeaveStalledMatch after a while, unless stopped before: pressing Play should lead to a game.
    Routine WatchMasterRoutine();
    Routine SearchTimeoutRoutine();
    /// Releases the reserved places if their number has not changed for a minute.
    Routine ExpectedUsersRoutine();

    /// Shows the reason during the search.
    void JoinAnotherMatch(const std::optional<std::string>& reason);
    Task<> JoinAnotherMatchAsync(std::string reason);
    Task<> ReconnectAsync();
    Task<> ReconnectWhileEntering();
    /// Shows the countdown and tries to return before it ends. Returns false if the player is leaving the
    /// match instead: the caller then has nothing left to do. After rejoining the room, its messages are
    /// still held back.
    Task<bool> ReturnToRoom();
    /// The handler for ServiceScreens::LeaveMatch. Also works while the scene is still loading.
    static void Leave(const std::string& reason);
    Task<> RunExit(bool gameFinished, TaskSource<> end);

    static inline Ref<GameManager> _instance;
    /// The reason to leave the match as soon as its scene has loaded.
    static inline std::optional<std::string> _pendingExitReason;
    // Kept for the next match, which has its own scene.
    static inline std::optional<PlayerAttributes> _attributes;
    static inline ExitHandler _exitHandler;

    Ref<LevelLoadingView> _loadingView;
    Ref<ReconnectDialog> _reconnectDialog;
    /// Parts of the names of textures that only the menu needs. They are unloaded before the level loads.
    std::vector<std::string> _unloadAtlas;

    AssetRef<Level::LevelDefinition> _level;
    AssetRef<GameMode> _gameMode;
    // Copied from the room, because they are still needed when it is gone.
    std::string _roomName, _region;
    TriState _sandboxFlag = TriState::None;
    RoomAccess _access = RoomAccess::Private;
    Ref<GameController> _controller;
    RoutineHandle _enterRoutine;
    bool _isReconnecting = false;
    /// Engine time when the level started to load.
    double _startTime = 0;
    Task<> _joiningAnotherMatch;
    CancellationSource _search;
    std::vector<Routine> _exitRoutines;
    Task<> _exit;
    std::optional<std::string> _exitReason;
};

}  // namespace Vornhelm::Tarnwick::Game
