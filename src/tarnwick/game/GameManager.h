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

/// The way into a match and the only one out of it. It stands in the scene Game, which it loads itself:
/// whoever is in a room calls `StartGame` and hears by the handler how it ended. By then the room is left.
class GameManager : public RoomBehavior {
    REFLECTED(GameManager, RoomBehavior)

  public:
    /// The player is back: whether the match went to its end, and what went wrong, if anything did. Called on
    /// every way out, once.
    using ExitHandler = Action<bool, const std::optional<std::string>&>;

    // --- In ---

    /// Loads the scene Game, the room's level and its mode, and begins the match. The room's messages wait
    /// until then.
    static void StartGame(PlayerAttributes attributes, ExitHandler exitHandler);
    /// The same player in the next room. ArgumentNullError when he has left the match.
    static void RestartGame();
    /// The same, for a room that has changed its level.
    void ReloadGame() { RestartGame(); }

    /// InvalidOperationError when no match is loaded.
    static Ref<GameManager> Instance();
    static bool HasInstance();

    // --- During the match ---

    /// Only such a match brings experience and rewards.
    bool IsPublic() const { return _access == RoomAccess::Public; }
    /// Shows a countdown and tries for 20 seconds to come back to the room; then the match is left. The
    /// controller has stopped its states; it starts them again here.
    void Reconnect();
    /// Takes the player to others who play the same mode, or begins a match of his own: if he waits in vain.
    void JoinOthers();
    /// The match cannot go on, for its master client says nothing: the same, to any match but this one.
    void LeaveSilentMaster();
    /// Ends the match with an error when a search has taken too long. It begins to count now.
    void LimitSearch();

    // --- Out ---

    /// All ways end here. A second call joins the first, and adds a reason if there was none.
    Task<> ExitAsync(bool gameFinished, std::optional<std::string> withError);
    void Exit(bool gameFinished);
    /// The match has ended by itself.
    void FinishGame() { Exit(true); }
    void ExitWithError(const std::string& message);
    /// Asks the player first; true when he has left.
    Task<bool> ConfirmExitAsync();
    void ConfirmExit();
    /// Runs to its end before the room is left, in the order of the calls.
    void AddExitRoutine(Routine routine);

  protected:
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    // --- In, step by step ---

    /// With a mistake in its files the scene does not come, and the former one stands: the match ends here.
    static Task<> ExpectScene(std::shared_ptr<Scene> former);
    static void ApplyAttributes(const PlayerAttributes& attributes);
    Routine EnterRoutine();
    Routine LoadLevelRoutine();
    Routine UnloadMenuRoutine();
    Routine ActivateRoutine();
    /// Goes on to another match after a while, if nobody stops it before: whoever presses Play is to play.
    Routine WatchMasterRoutine();
    Routine LimitSearchRoutine();
    /// Places that were kept for players who have not come are given to others after a minute.
    Routine ExpectedUsersRoutine();

    /// He reads meanwhile why.
    void JoinOthers(const std::optional<std::string>& why);
    Task<> JoinOthersAsync(std::string why);
    Task<> ReconnectAsync();
    Task<> ReconnectWhileEntering();
    /// Shows the countdown and tries to be back before it ends. False when the match is being left; then
    /// there is nothing more to do. The room's messages still wait.
    Task<bool> ReturnToRoom();
    /// For ServiceScreens::LeaveMatch, also while the scene is still on its way.
    static void Leave(const std::string& reason);
    Task<> RunExit(bool gameFinished, TaskSource<> end);

    static inline Ref<GameManager> _instance;
    /// Why the match is to be left as soon as its scene is there.
    static inline std::optional<std::string> _earlyReason;
    // What the next match needs too, in a scene of its own.
    static inline std::optional<PlayerAttributes> _attributes;
    static inline ExitHandler _exitHandler;

    Ref<LevelLoadingView> _loadingView;
    Ref<ReconnectDialog> _reconnectDialog;
    /// Parts of the names of textures that only the menu needs: their sprites go before the level loads.
    std::vector<std::string> _unloadAtlas;

    AssetRef<Level::LevelDefinition> _level;
    AssetRef<GameMode> _gameMode;
    // What a search for others needs, also when the room is gone.
    std::string _roomName, _region;
    TriState _sandboxFlag = TriState::None;
    RoomAccess _access = RoomAccess::Private;
    Ref<GameController> _controller;
    RoutineHandle _entering;
    bool _isReturning = false;
    /// Engine time when the level began to load.
    double _startTime = 0;
    Task<> _joiningOthers;
    CancellationSource _search;
    std::vector<Routine> _exitRoutines;
    Task<> _exit;
    std::optional<std::string> _exitReason;
};

}  // namespace Vornhelm::Tarnwick::Game
