#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/core/GameEvent.h"
#include "tarnwick/game/state/GameStateListener.h"
#include "tarnwick/game/state/StateIds.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/player/PlayerEventsListener.h"
#include "tarnwick/player/hit/HitEventsListener.h"
#include "tarnwick/room/RoomCallbacks.h"
#include "tarnwick/service/ServiceMatch.h"
#include "tarnwick/weapons/drop/DropNotifications.h"

namespace Engine {
class AudioClip;
class AudioSource;
class Camera;
class Canvas;
class SoundInstance;
}  // namespace Engine
namespace Vornhelm::Tarnwick {
class NetworkObjectPool;
}
namespace Vornhelm::Tarnwick::Controls {
class IHudComponent;
class PlayerControls;
}  // namespace Vornhelm::Tarnwick::Controls
namespace Vornhelm::Tarnwick::Effects {
class KillCamera;
class PlayerSpawnEffect;
}  // namespace Vornhelm::Tarnwick::Effects
namespace Vornhelm::Tarnwick::Level {
class LevelDefinition;
}
namespace Vornhelm::Tarnwick::Main::Inventory {
enum class InventoryItemId : int32_t;
}
namespace Vornhelm::Tarnwick::Player {
class PlayerPrefabPool;
struct PlayerInputSnapshot;
}  // namespace Vornhelm::Tarnwick::Player
namespace Vornhelm::Tarnwick::Settings {
class SettingsController;
}
namespace Vornhelm::Tarnwick::UI {
class Dialog;
}

namespace Vornhelm::Tarnwick::Game::Radar {
class RadarButton;
class RadarView;
}  // namespace Vornhelm::Tarnwick::Game::Radar
namespace Vornhelm::Tarnwick::Game::State {
class GameStateFactory;
class GameStateMachine;
class RewardState;
}  // namespace Vornhelm::Tarnwick::Game::State
namespace Vornhelm::Tarnwick::Game::UI {
class AlertView;
class StatisticsView;
class WhoKillView;
namespace Chat {
class ChatButton;
class ChatView;
}  // namespace Chat
namespace Spectator {
class SpectatorView;
}
namespace Statistics {
class StatisticsButton;
}
namespace TeamSelect {
class TeamSelectView;
}
namespace Voice {
class VoiceButton;
class VoiceChatView;
}  // namespace Voice
namespace Weaponary {
class WeaponBuyButton;
class WeaponBuyView;
}  // namespace Weaponary
}  // namespace Vornhelm::Tarnwick::Game::UI

namespace Vornhelm::Tarnwick::Game {

class GameLogsView;
class GameView;
class KillLogView;
struct MatchClosingArgs;
struct MatchEndedArgs;
class MatchStartedArgs;
class PauseButton;
class PauseView;
class PersonalGameStatsView;
class PlayerRowComparer;
class ScreenshotView;
class SpawnPoint;
class SpawnPointChooser;
class SpectatorController;
class TeamGameStatsView;

/// The controller of a match on this client. Each mode derives its own and overrides what is different; the
/// mode's asset holds a template of it. `GameManager` creates the controller when the level has loaded.
///
/// The master client decides what all clients must agree on. Everything else happens on each client
/// independently, from the same events in the same order. Each client writes only its own player's counters,
/// except for the MVP counts, which the master client writes.
///
/// Most overrides call the base method first. The implementation is split into four files: GameController.cpp
/// (set-up, frame, room), GameControllerPlayers.cpp (teams, spawning, kills), GameControllerBuying.cpp
/// (weapons) and GameControllerViews.cpp (views, cameras).
class GameController : public RoomBehavior,
                       public State::GameStateListener,
                       public Player::PlayerEventsListener,
                       public Player::Hit::HitEventsListener,
                       public Inventory::DropNotifications,
                       public ServiceMatch {
    REFLECTED(GameController, RoomBehavior)

  public:
    using PlayerRef = Ref<Player::PlayerController>;
    using WeaponParametersRef = AssetRef<Inventory::WeaponParameters>;
    using HitRecord = Player::Hit::HitRecord;
    using InventoryItemId = Main::Inventory::InventoryItemId;

    // --- The rules of the mode; also available on a template ---

    /// The maximum number of players in a room, from 1 to 18.
    uint8_t MaxPlayers() const { return _maxPlayers; }
    bool FriendlyFireOn() const { return _friendlyFireOn; }
    bool TeamCollisionOn() const { return _teamCollisionOn; }

    // --- The match ---

    /// Returns the running match's controller, or null if there is none.
    static Ref<GameController> Instance() { return _instance; }
    const AssetRef<Level::LevelDefinition>& GetLevel() const { return _level; }
    std::string GameModeName() const;
    std::string LevelName() const;
    State::GameStateMachine& StateMachine() const { return *_stateMachine; }
    /// Null before the first state.
    State::IGameState* CurrentState() const;
    /// See StateIds; None before the first state.
    uint8_t CurrentStateId() const;
    /// Whether the match is decided: its results are shown, and nobody is alive.
    bool IsDecided() const { return CurrentStateId() >= State::StateIds::Winners; }

    const Ref<Game::GameView>& GetGameView() const { return _gameView; }
    const Ref<Tarnwick::Controls::PlayerControls>& Controls() const { return _controls; }

    // --- The local player ---

    static const RoomPlayer& GetLocalRoomPlayer();
    static Team LocalTeam();
    /// The player's character; null unless the player is alive.
    const PlayerRef& LocalPlayer() const { return _localPlayer; }
    /// Seconds since the player first chose a team; 0 before that.
    float TimeSinceTeamChosen() const;

    // --- Events. A listener that throws does not stop the others. ---

    /// Raised at the end of Initialize, before the room's objects exist.
    GameEvent<const MatchStartedArgs&>& MatchStarted() { return _matchStarted; }
    /// Raised when this client leaves the match, for the menu or for another match.
    GameEvent<const MatchClosingArgs&>& MatchClosing() { return _matchClosing; }
    GameEvent<const MatchEndedArgs&>& MatchEnded() { return _matchEnded; }
    /// Raised when the local player was killed, has killed or has assisted, after the mode has handled it.
    GameEvent<const HitRecord&>& LocalPlayerKilled() { return _localPlayerKilled; }
    GameEvent<const HitRecord&>& LocalPlayerKill() { return _localPlayerKill; }
    GameEvent<const HitRecord&>& LocalPlayerAssist() { return _localPlayerAssist; }
    virtual void RaiseMatchClosing();
    void RaiseMatchEnded();

    // --- Starting and closing the match ---

    /// Sets up what needs no messages from the room. Throws InvalidOperationError if a match is running.
    Routine Initialize(AssetRef<Level::LevelDefinition> level);
    /// Ends when the room's objects exist.
    Routine WaitForSceneObjects();
    void BeginMatch();
    /// Called again after a reconnect: EachFrame stops the state machine when the connection is lost.
    void StartStateMachine();
    void StopStateMachine();
    /// Closes and freezes the match when this client leaves it. From then on, the controller receives no
    /// RoomCallbacks, but hits and spawns may still arrive.
    void CloseMatch();
    /// Creates the dialog that asks whether the player really wants to leave.
    virtual Ref<Tarnwick::UI::Dialog> CreateLeaveConfirmDialog();

    // --- Teams, spawning and results ---

    void ChooseTeam(Team team);
    void AssignTeamAutomatically();
    /// If all players are on one team, the one who joined last changes teams; otherwise they would wait
    /// forever. If that player's client does not respond, each further `turn` picks the player who joined
    /// before them.
    void FillEmptyTeam(size_t turn = 0);
    static bool BothTeamsHavePlayers();
    /// Whether the teams would stay balanced if the local player joined this one.
    bool CanJoinTeam(Team team) const;
    /// Spawns the local player, if they have a team and the mode allows it.
    virtual void SpawnPlayer();
    /// Removes the local player's character without a death.
    void DestroyPlayer();
    /// Kills the local player's character on all clients. Counts as a suicide.
    void KillLocalPlayer();
    /// Returns the experience that the local player has earned in the match.
    virtual int GetLevelUpXp() const;
    /// Claims that experience from the service: once, and only in public matches.
    void ClaimExperience();
    /// Claims what the player has earned so far, before the game takes them out of the match.
    void ClaimEarnings();
    /// Returns the order in which players are ranked, in lists and at the end.
    virtual std::shared_ptr<const PlayerRowComparer> CreatePlayerComparer() const;

    // --- Weapons and buying ---

    /// Throws KeyNotFoundError if the mode does not have this weapon.
    const WeaponParametersRef& GetWeaponParameters(Inventory::WeaponId id) const;
    virtual std::vector<WeaponParametersRef> GetAllWeaponParameters() const { return _weaponParameters; }
    /// Returns the weapons that the local player carries.
    std::vector<WeaponParametersRef> LocalPlayerWeaponParameters() const;
    /// Puts a weapon into the local player's hands, with the equipped skin or the given one.
    void GiveWeapon(Inventory::WeaponId id);
    void GiveWeapon(Inventory::WeaponId id, InventoryItemId skin);

    /// Whether the mode has a buy phase at all.
    virtual bool HasWeaponBuy() const = 0;
    /// Whether the mode lets the player buy now and here, apart from the time limit of StartWeaponBuy.
    virtual bool IsWeaponBuyOpen() const = 0;
    /// Whether the player can afford the weapon.
    virtual bool CanBuyWeapon(const Inventory::WeaponParameters& weapon) const = 0;
    virtual void BuyWeapon(const Inventory::WeaponParameters& weapon);

    // --- For screens that cover the match ---

    /// Returns a handler for `View::VisibilityChanged` and `TabController::OpenedChanged` that locks all
    /// input while the screen is shown.
    Action<bool> CreateInputLockHandler(const Ref<Component>& owner) const;

    // --- From the player service ---

    void OnChatMessage(const std::string& text, const Realtime::MessageInfo& info, bool isForTeam) override;
    void KickPlayer(const std::string& userId) override;

  protected:
    // =================================== Overridden by modes ============================================

    // --- Set-up, in the order of the calls ---

    virtual std::vector<Inventory::WeaponId> GetWeaponIds() const;
    virtual void LoadWeaponParameters();
    virtual void SetupCameras();
    virtual void SetupManagers();
    /// Registers the objects that players may create in the room: `pool.RegisterPrefab<BombManager>()`
    virtual void RegisterNetworkObjects(NetworkObjectPool& pool);
    /// Prepares sounds that must play without delay, with CreateSoundEvent.
    virtual void SetupSounds() {}
    virtual void SetupSpawnPoints();
    virtual std::shared_ptr<SpawnPointChooser> CreateSpawnPointChooser() const;
    /// Finds the objects that the mode needs in the level. Overrides throw an error if one is missing.
    virtual void FindLevelObjects() {}

    /// Called when the views have loaded. Calls the next nine methods.
    virtual void SetupViews();
    virtual void SetupWeaponBuy();
    virtual void SetupStatistics();
    virtual void SetupTeamSelect();
    virtual void SetupPauseMenu();
    virtual void SetupPersonalStats();
    virtual void SetupRadar();
    virtual void SetupGameLogs();
    virtual void SetupVoiceAndChat();
    virtual void RegisterHudComponents();
    /// Called by RegisterHudComponents. Overrides add their components to those of the base.
    virtual std::vector<Ref<Tarnwick::Controls::IHudComponent>> GetHudComponents() const;

    /// Creates the room's objects or waits for them: `co_yield BombManager::InstantiationRoutine({})`.
    /// Overrides start with `co_yield GameController::SceneObjectsRoutine()`.
    virtual Routine SceneObjectsRoutine();
    /// Whether players can drop weapons and pick them up.
    virtual bool UsesWeaponDrops() const = 0;
    virtual void OnSceneObjectsReady() {}
    virtual void SubscribeChat();

    // BeginMatch calls the next four methods.
    virtual void SubscribeHits();
    virtual void SetupSpectator();
    virtual State::GameStateFactory CreateStateFactory() = 0;
    /// Adds the mode's states. Each of them needs a route in the factory.
    virtual void SetupStateMachine(State::GameStateMachine& machine) = 0;
    /// Adds the states with which every mode ends, starting with LevelUpState.
    void AddEndStates(State::GameStateMachine& machine, float levelUpDuration);

    // --- The course of the match ---

    void OnStateMachineStarted() override;
    void OnStateEntered(State::IGameState& state) override;
    void OnStateMachineFinished() override;
    void OnMasterSilent() override;
    /// Called for each frame of input, just before the character receives it.
    virtual void OnPlayerInput(const Player::PlayerInputSnapshot& input) {}
    virtual void OnTeamScoreChanged(Team team) {}

    // --- Teams ---

    /// Whether players choose their team; otherwise the mode assigns it.
    virtual bool IsTeamSelectEnabled() const { return true; }
    /// Called when the local player has joined their first team.
    virtual void OnTeamChosen();
    /// Called when the local player has changed teams.
    virtual void OnTeamChanged();
    /// Moves the local player to the other team, which is empty, without a death.
    virtual void SwitchTeam();
    /// Called when any player's team has changed.
    virtual void OnPlayerTeamChanged(const RoomPlayer& player);

    // --- Spawning ---

    /// Whether the local player may spawn now.
    virtual bool CanSpawn() const { return !IsDecided(); }
    /// Spawns the local player, or shows what the mode offers instead.
    virtual void SpawnOrSpectate() { SpawnPlayer(); }
    virtual SpawnPoint ChooseSpawnPoint() const;
    /// Creates the character with the mode's health, armour and protection. Overrides replace this method.
    virtual void InstantiatePlayer(Team team, const SpawnPoint& spawnPoint);
    void OnLocalPlayerInstantiated(const PlayerRef& player) override;
    void OnLocalPlayerDestroyed(const PlayerRef& player) override;
    void OnRemotePlayerInstantiated(const PlayerRef& player) override {}
    void OnRemotePlayerDestroyed(const PlayerRef& player) override {}

    // --- Hits and deaths ---

    /// Counts the damage. After a kill, calls the methods below for the killer, the assistant and the victim.
    void OnHitEvent(const HitRecord& hit) override;
    void OnSuicideEvent(const RoomPlayer& player) override;
    /// Called when the local player has killed somebody, or has assisted. The bomb's victims count as their
    /// own killers.
    virtual void OnPlayerKilled(const HitRecord& hit);
    virtual void OnPlayerAssist(const HitRecord& hit);
    /// Called when another player has killed somebody.
    virtual void OnOtherPlayerKill(const HitRecord& hit) {}
    /// Called when the local player was killed. `takenDamage` is what the killer did to the player in this
    /// life, `givenDamage` what the player did to the killer.
    virtual void OnPlayerWasKilled(const HitRecord& hit, int takenDamage, int givenDamage);
    virtual void OnLocalPlayerSuicide();
    /// Returns what follows the death: usually a view of the killer, then a respawn or spectating.
    virtual Routine CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) = 0;
    virtual Routine CreateSuicideRoutine() = 0;
    /// Called when nobody is left to spectate.
    virtual void OnSpectatingCancelled() {}

    // --- Dropped and picked-up weapons ---

    void OnWeaponDropped(const Inventory::WeaponParameters& weapon) override;
    void OnWeaponTaken(const Inventory::WeaponParameters& weapon) override;

    // --- Cameras ---

    /// Places the camera above a spawn point, until the player spawns.
    virtual void PlaceMainCameraAtSpawn();

    // =================================== Used by modes ==================================================

    /// Ends the protection with which characters spawn in some modes, now or after the given time.
    void CancelSpawnProtection();
    void CancelSpawnProtectionAfter(float seconds);

    /// Allows buying for `duration` seconds from `startTime` on the room's clock, while IsWeaponBuyOpen.
    void StartWeaponBuy(double startTime, float duration);
    void HideWeaponBuyView();

    /// Ends what a death has started: the death camera, the view of the killer and the wait for the respawn.
    /// Called on a respawn, before spectating and at the end of the match.
    void EndDeathSequence();

    /// Makes the camera follow the falling body and look towards the killer or the target. It then flies to
    /// the killer, but not to a target. Ends at once if there is nothing to see.
    Routine DeathCameraRoutine(RoomPlayer killer);
    Routine DeathCameraRoutine(Ref<Transform> target);
    /// Does the same, then shows the killer and the weapon until EndDeathSequence.
    Routine ShowKillerRoutine(HitRecord hit, int takenDamage, int givenDamage);

    /// `path` is that of a sound event. Playing one that is already playing restarts it.
    void CreateSoundEvent(const std::string& path);
    void PlaySoundEvent(const std::string& path);
    void PlayClip(const AssetRef<AudioClip>& clip);

    /// Shows the room's team scores at the top of the screen and on the scoreboard.
    void ShowTeamScores();

    // --- From the room ---

    void OnRoomPropertiesChanged(const Realtime::TableRef& changes) override;
    void OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) override;
    void OnPlayerEntered(const RoomPlayer& player) override;
    void OnPlayerLeft(const RoomPlayer& player) override;

    void EachFrame() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

    AssetRef<Level::LevelDefinition> _level;
    PlayerRef _localPlayer;
    /// Engine time of the last spawn.
    double _spawnTime = 0;
    bool _spawnProtectionCancelled = false;

    Ref<Camera> _fpsCamera, _mainCamera;
    Ref<Effects::KillCamera> _killCamera;
    Ref<Effects::PlayerSpawnEffect> _spawnEffect;
    Ref<SpectatorController> _spectator;

    // --- Views, set by SetupViews ---

    Ref<UI::TeamSelect::TeamSelectView> _teamSelectView;
    Ref<UI::Weaponary::WeaponBuyView> _weaponBuyView;
    Ref<UI::Weaponary::WeaponBuyButton> _weaponBuyButton;
    Ref<UI::StatisticsView> _statisticsView;
    Ref<UI::Statistics::StatisticsButton> _statisticsButton;
    Ref<UI::AlertView> _alertView;
    Ref<TeamGameStatsView> _teamGameStatsView;
    Ref<PersonalGameStatsView> _personalGameStatsView;
    Ref<KillLogView> _killLogView;
    Ref<PauseButton> _pauseButton;
    Ref<PauseView> _pauseView;
    Ref<ScreenshotView> _screenshotView;
    Ref<UI::WhoKillView> _whoKillView;
    Ref<UI::Spectator::SpectatorView> _spectatorView;
    Ref<UI::Voice::VoiceButton> _voiceButton;
    Ref<UI::Voice::VoiceChatView> _voiceChatView;
    Ref<UI::Chat::ChatButton> _chatButton;
    Ref<UI::Chat::ChatView> _chatView;
    Ref<GameLogsView> _gameLogsView;
    Ref<Radar::RadarView> _radarView;
    Ref<Radar::RadarButton> _radarButton;

  private:
    Routine LoadViewsRoutine();
    void CreateStateMachine();
    void ShowPlayerJoinedOrLeft(const RoomPlayer& player, const std::optional<std::string>& text);
    /// Asks the service whether a new player may stay, and kicks them if not.
    Task<> CheckAdmission(RoomPlayer player);
    Routine WeaponBuyCoroutine(double startTime, float duration);
    Routine SpawnProtectionRoutine(float seconds);
    void StartDeathSequence(Routine routine);

    static inline Ref<GameController> _instance;

    // --- Set in the mode's asset ---

    bool _teamCollisionOn = false;
    bool _friendlyFireOn = false;
    uint8_t _maxPlayers = 0;
    /// Experience per point; 0 grants none.
    float _levelUpXpMultiplier = 0;
    // Durations at the end of the match, in seconds
    float _rewardDuration = 15;
    float _nextLevelVotingDuration = 12;
    float _waitForNextGameTime = 10;
    // Rewards
    float _rewardMinPlayTime = 240;  // seconds of play that earn a reward
    int _goodGameDropPlaces = 3;     // number of top players who also get one; 0 for none
    /// The number of matches in a row for which a room's players stay together.
    int _maxSessionId = 20;
    /// A sound event that plays throughout the match; empty for none.
    std::string _ambientSoundEvent;

    GameEvent<const MatchStartedArgs&> _matchStarted;
    GameEvent<const MatchClosingArgs&> _matchClosing;
    GameEvent<const MatchEndedArgs&> _matchEnded;
    GameEvent<const HitRecord&> _localPlayerKilled, _localPlayerKill, _localPlayerAssist;

    std::shared_ptr<State::GameStateMachine> _stateMachine;
    std::shared_ptr<State::RewardState> _rewardState;
    RoutineHandle _stateMachineRoutine;
    /// The names of players whom the service has refused.
    OrderedSet<std::string> _refusedNames;

    std::shared_ptr<SpawnPointChooser> _spawnPointChooser;
    RoutineHandle _spawnProtectionRoutine, _deathRoutine;
    bool _isSpawning = false;  // a spawn is in progress
    double _teamChosenTime = 0;
    bool _hasClaimedExperience = false;

    std::vector<WeaponParametersRef> _weaponParameters;
    OrderedMap<Inventory::WeaponId, WeaponParametersRef> _weaponParametersById;
    RoutineHandle _weaponBuyRoutine;

    std::shared_ptr<Player::PlayerPrefabPool> _networkPool;
    Ref<Canvas> _canvas;
    Ref<Game::GameView> _gameView;
    Ref<Tarnwick::Controls::PlayerControls> _controls;
    Ref<Settings::SettingsController> _settings;
    /// Until the views are ready, events from the room are not shown.
    bool _areViewsReady = false;
    /// The pause menu's item for changing teams; null if the mode assigns the teams.
    Ref<SceneObject> _teamSelectItem;

    Ref<AudioSource> _audioSource;
    std::shared_ptr<SoundInstance> _ambientSound;
    OrderedMap<std::string, std::shared_ptr<SoundInstance>> _soundEvents;
};

}  // namespace Vornhelm::Tarnwick::Game
