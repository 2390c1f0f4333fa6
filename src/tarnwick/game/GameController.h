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

/// Runs a match on this client. Each mode derives from it and says what is different there; each mode's asset
/// holds a template of its controller. `GameManager` makes the controller when the level is loaded.
///
/// The master client decides what all must agree on. All else happens on each client by itself, from the same
/// events in the same order; each client writes only the counters of its own player.
///
/// Overrides call the base's operation first, unless a comment says otherwise. The operations are built in
/// four files: GameController.cpp (set-up, frame, room), GameControllerPlayers.cpp (teams, lives, kills),
/// GameControllerBuying.cpp (weapons) and GameControllerViews.cpp (views, cameras).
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

    // --- The rules of the mode; also of a template ---

    /// The size of a room: 1 to 18.
    uint8_t MaxPlayers() const { return _maxPlayers; }
    bool FriendlyFireOn() const { return _friendlyFireOn; }
    bool TeamCollisionOn() const { return _teamCollisionOn; }

    // --- The match ---

    /// The running match's controller; empty without one.
    static Ref<GameController> Instance() { return _instance; }
    const AssetRef<Level::LevelDefinition>& GetLevel() const { return _level; }
    std::string GameModeName() const;
    std::string LevelName() const;
    State::GameStateMachine& StateMachine() const { return *_stateMachine; }
    /// Null before the first state.
    State::IGameState* CurrentState() const;
    /// See StateIds; None before the first state.
    uint8_t CurrentStateId() const;
    /// Its results are shown: nobody lives any more.
    bool IsDecided() const { return CurrentStateId() >= State::StateIds::Winners; }

    const Ref<Game::GameView>& GetGameView() const { return _gameView; }
    const Ref<Tarnwick::Controls::PlayerControls>& Controls() const { return _controls; }

    // --- The local player ---

    static const RoomPlayer& GetLocalRoomPlayer();
    static Team LocalTeam();
    /// His character; empty while he is dead or watches.
    const PlayerRef& LocalPlayer() const { return _localPlayer; }
    /// Seconds that he plays: since he first chose a team, 0 before.
    float TimeSinceTeamChosen() const;

    // --- News. A listener that fails does not stop the others. ---

    /// Everything is set up.
    GameEvent<const MatchStartedArgs&>& MatchStarted() { return _matchStarted; }
    /// The room will be left, for the menu or for the next match.
    GameEvent<const MatchClosingArgs&>& MatchClosing() { return _matchClosing; }
    GameEvent<const MatchEndedArgs&>& MatchEnded() { return _matchEnded; }
    /// The local player was killed, has killed, has helped: after the mode has dealt with it.
    GameEvent<const HitRecord&>& LocalPlayerKilled() { return _localPlayerKilled; }
    GameEvent<const HitRecord&>& LocalPlayerKill() { return _localPlayerKill; }
    GameEvent<const HitRecord&>& LocalPlayerAssist() { return _localPlayerAssist; }
    virtual void RaiseMatchClosing();
    void RaiseMatchEnded();

    // --- For GameManager, in this order ---

    /// Sets everything up that needs no message of the room. InvalidOperationError while another match runs.
    Routine Initialize(AssetRef<Level::LevelDefinition> level);
    /// Ends when the room's objects are there.
    Routine WaitForSceneObjects();
    void BeginMatch();
    /// After a lost connection; the frame loop stops the states when one is lost.
    void StartStateMachine();
    void StopStateMachine();
    /// This client leaves the room: the match closes and stands still. It no longer hears or sends anything.
    void EndHere();
    /// Asks whether the player really wants to leave.
    virtual Ref<Tarnwick::UI::Dialog> CreateLeaveConfirmDialog();

    // --- Teams and lives ---

    void ChooseTeam(Team team);
    void AssignTeamAutomatically();
    /// Of players who all stand on one side, the last who came changes over. They would wait for ever. He may
    /// never do it: at each further turn it is up to the one who came before him.
    void FillEmptyTeam(size_t turn = 0);
    static bool HaveBothTeamsPlayers();
    /// Whether it would leave the teams balanced.
    bool CanJoinTeam(Team team) const;
    /// A new life for the local player, if he has a team and the mode lets him.
    virtual void SpawnPlayer();
    /// Takes his character away, without a death.
    void DestroyPlayer();
    /// His character dies by itself, on all clients. Counts as a suicide.
    void KillLocalPlayer();
    /// The experience that the match has brought him.
    virtual int GetLevelUpXp() const;
    /// Asks the service for it: once, and only in matches that anybody can join.
    void ClaimExperience();
    /// What he has earned in a match that he is led away from.
    void ClaimEarnings();
    /// How players are ranked, in lists and at the end.
    virtual std::shared_ptr<const PlayerRowComparer> CreatePlayerComparer() const;

    // --- Weapons and buying ---

    /// All that the mode knows. KeyNotFoundError for any other.
    const WeaponParametersRef& GetWeaponParameters(Inventory::WeaponId id) const;
    virtual std::vector<WeaponParametersRef> GetAllWeaponParameters() const { return _weaponParameters; }
    /// What the local player carries.
    std::vector<WeaponParametersRef> LocalPlayerWeaponParameters() const;
    /// Puts a weapon into his hands, with the skin that he has equipped or with that one.
    void GiveWeapon(Inventory::WeaponId id);
    void GiveWeapon(Inventory::WeaponId id, InventoryItemId skin);

    /// The mode has a time for buying at all.
    virtual bool HasWeaponBuy() const = 0;
    /// He can buy now and here.
    virtual bool IsWeaponBuyOpen() const = 0;
    /// He can afford it.
    virtual bool CanBuyWeapon(const Inventory::WeaponParameters& weapon) const = 0;
    virtual void BuyWeapon(const Inventory::WeaponParameters& weapon);

    // --- For screens over the match ---

    /// Locks all input while something is shown: a handler for `View::VisibilityChanged` and for
    /// `TabController::OpenedChanged`.
    Action<bool> CreateInputLockHandler(const Ref<Component>& owner) const;

    // --- From the websocket service ---

    void OnChatMessage(const std::string& text, const Realtime::MessageInfo& info, bool isForTeam) override;
    void KickPlayer(const std::string& userId) override;

  protected:
    // =================================== What a mode says or changes ====================================

    // --- Set-up, in the order of the calls ---

    virtual std::vector<Inventory::WeaponId> GetWeaponIds() const;
    virtual void LoadWeaponParameters();
    virtual void SetupCameras();
    virtual void SetupManagers();
    /// For SetupManagers: what the room's players may make. `pool.RegisterPrefab<BombManager>()`
    virtual void RegisterNetworkObjects(NetworkObjectPool& pool);
    /// Prepares the sounds that must come at once, with CreateSoundEvent.
    virtual void SetupSounds() {}
    virtual void SetupSpawnPoints();
    virtual std::shared_ptr<SpawnPointChooser> CreateSpawnPointChooser() const;
    /// Looks for what the mode needs in the level. Raise an error when it is missing.
    virtual void FindLevelObjects() {}

    /// The views are loaded. It calls the next nine.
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
    /// For RegisterHudComponents. Overrides add theirs to what the base gives.
    virtual std::vector<Ref<Tarnwick::Controls::IHudComponent>> GetHudComponents() const;

    /// Makes the room's objects or waits for them: `co_yield BombManager::InstantiationRoutine({})`.
    /// Overrides begin with `co_yield GameController::SceneObjectsRoutine()`.
    virtual Routine SceneObjectsRoutine();
    /// Whether weapons lie on the ground.
    virtual bool UsesWeaponDrops() const = 0;
    virtual void OnSceneObjectsReady() {}
    virtual void SubscribeChat();

    // BeginMatch calls these four.
    virtual void SubscribeHits();
    virtual void SetupSpectator();
    virtual State::GameStateFactory CreateStateFactory() = 0;
    /// Adds the mode's states, each of which has a route in the factory.
    virtual void SetupStateMachine(State::GameStateMachine& machine) = 0;
    /// Adds those with which every mode ends, from the new level of the player on.
    void AddEndStates(State::GameStateMachine& machine, float levelUpDuration);

    // --- The course of the match ---

    void OnStateMachineStarted() override;
    void OnStateEntered(State::IGameState& state) override;
    void OnStateMachineFinished() override;
    void OnMasterSilent() override;
    /// Each frame of input, just before the character gets it.
    virtual void OnPlayerInput(const Player::PlayerInputSnapshot& input) {}
    virtual void OnTeamScoreChanged(Team team) {}

    // --- Teams ---

    /// Players choose their team; otherwise the mode gives them one.
    virtual bool IsTeamSelectEnabled() const { return true; }
    /// The local player has his first team.
    virtual void OnTeamChosen();
    /// He goes over to the other one.
    virtual void OnTeamChanged();
    /// The same without a death: the match moves him, because nobody is there.
    virtual void ChangeSides();
    /// Anybody has another team.
    virtual void OnPlayerTeamChanged(const RoomPlayer& player);

    // --- A life ---

    /// Whether the local player may begin one now.
    virtual bool CanSpawn() const { return !IsDecided(); }
    /// For who has just got his team: a life, or what the mode shows him in place of one.
    virtual void SpawnOrSpectate() { SpawnPlayer(); }
    virtual SpawnPoint ChooseSpawnPoint() const;
    /// With the mode's health, armour and protection. Overrides replace it.
    virtual void InstantiatePlayer(Team team, const SpawnPoint& spawnPoint);
    void OnLocalPlayerInstantiated(const PlayerRef& player) override;
    void OnLocalPlayerDestroyed(const PlayerRef& player) override;
    void OnRemotePlayerInstantiated(const PlayerRef& player) override {}
    void OnRemotePlayerDestroyed(const PlayerRef& player) override {}

    // --- Hits and deaths ---

    /// Counts the damage, and finds out who killed and who helped. It calls the operations below.
    void OnHitEvent(const HitRecord& hit) override;
    void OnSuicideEvent(const RoomPlayer& player) override;
    /// The local player has killed, has helped to kill.
    virtual void OnPlayerKilled(const HitRecord& hit);
    virtual void OnPlayerAssist(const HitRecord& hit);
    /// Somebody else has.
    virtual void OnOtherPlayerKill(const HitRecord& hit) {}
    /// The local player was killed. The damage: what the killer did to him in this life, and he to the
    /// killer.
    virtual void OnPlayerWasKilled(const HitRecord& hit, int takenDamage, int givenDamage);
    virtual void OnLocalPlayerSuicide();
    /// What follows his death: usually a look at the killer, then SpawnPlayer or StartSpectating.
    virtual Routine CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) = 0;
    virtual Routine CreateSuicideRoutine() = 0;
    /// Nobody is left whom he could watch.
    virtual void OnSpectatingCancelled() {}

    // --- Weapons that he drops and picks up ---

    void OnWeaponDropped(const Inventory::WeaponParameters& weapon) override;
    void OnWeaponTaken(const Inventory::WeaponParameters& weapon) override;

    // --- Cameras ---

    /// Above a place where he will spawn, until he does.
    virtual void PlaceMainCameraAtSpawn();

    // =================================== What a mode may use ============================================

    /// A character comes with protection. It ends now, or after that many seconds.
    void CancelSpawnProtection();
    void CancelSpawnProtectionAfter(float seconds);

    /// Buying is possible from that time of the room on, for so many seconds, while IsWeaponBuyOpen.
    void StartWeaponBuy(double startTime, float duration);
    void HideWeaponBuyView();

    /// Ends what a death has started: his camera, the view of the killer, the wait for the next life. A new
    /// life does so, and the end of the match.
    void EndDeath();

    /// The camera falls with the body and turns to the killer or the place. Both end at once when there is
    /// nothing to see.
    Routine DeathCameraRoutine(RoomPlayer killer);
    Routine DeathCameraRoutine(Ref<Transform> target);
    /// The same, and then who he is and with what he has killed. That stays until EndDeath.
    Routine ShowKillerRoutine(HitRecord hit, int takenDamage, int givenDamage);

    /// Paths are those of sound events. Playing one that sounds already starts it anew.
    void CreateSoundEvent(const std::string& path);
    void PlaySoundEvent(const std::string& path);
    void PlayClip(const AssetRef<AudioClip>& clip);

    /// The room's, above the match and on the scoreboard.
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
    /// Engine time of his last spawn.
    double _spawnTime = 0;
    bool _spawnProtectionCancelled = false;

    Ref<Camera> _fpsCamera, _mainCamera;
    Ref<Effects::KillCamera> _killCamera;
    Ref<Effects::PlayerSpawnEffect> _spawnEffect;
    Ref<SpectatorController> _spectator;

    // --- Views, from SetupViews on ---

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
    void ShowComingOrGoing(const RoomPlayer& player, const std::optional<std::string>& text);
    /// Asks the service whether a newcomer may stay; who may not is thrown out.
    Task<> CheckAdmission(RoomPlayer player);
    Routine WeaponBuyCoroutine(double startTime, float duration);
    Routine SpawnProtectionRoutine(float seconds);
    void StartDeath(Routine routine);

    static inline Ref<GameController> _instance;

    // --- Set in the mode's asset ---

    bool _teamCollisionOn = false;
    bool _friendlyFireOn = false;
    uint8_t _maxPlayers = 0;
    /// Experience for each point; 0 brings none.
    float _levelUpXpMultiplier = 0;
    // The end of the match, in seconds
    float _rewardDuration = 15;
    float _nextLevelVotingDuration = 12;
    float _waitForNextGameTime = 10;
    // Rewards
    float _rewardMinPlayTime = 240;  // who has played that many seconds gets one
    int _goodGameDropPlaces = 3;     // and so many of the best players; 0: none of them
    /// So many matches in a row the players of a room stay together.
    int _maxSessionId = 20;
    /// A sound event that plays through all of the match; empty for none.
    std::string _ambientSoundEvent;

    GameEvent<const MatchStartedArgs&> _matchStarted;
    GameEvent<const MatchClosingArgs&> _matchClosing;
    GameEvent<const MatchEndedArgs&> _matchEnded;
    GameEvent<const HitRecord&> _localPlayerKilled, _localPlayerKill, _localPlayerAssist;

    std::shared_ptr<State::GameStateMachine> _stateMachine;
    std::shared_ptr<State::RewardState> _rewards;
    RoutineHandle _stateMachineRoutine;
    /// Of players who came and whom the service does not let stay.
    OrderedSet<std::string> _refusedNames;

    std::shared_ptr<SpawnPointChooser> _spawnPointChooser;
    RoutineHandle _spawnProtectionRoutine, _deathRoutine;
    bool _isSpawning = false;  // his next life is on its way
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
    /// The room speaks to the match before they are.
    bool _areViewsReady = false;
    /// Of the pause menu; empty where the mode gives the teams.
    Ref<SceneObject> _teamSelectItem;

    Ref<AudioSource> _audioSource;
    std::shared_ptr<SoundInstance> _ambientSound;
    OrderedMap<std::string, std::shared_ptr<SoundInstance>> _soundEvents;
};

}  // namespace Vornhelm::Tarnwick::Game
