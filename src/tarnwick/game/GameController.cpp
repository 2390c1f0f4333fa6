#include "tarnwick/game/GameController.h"

#include <algorithm>

#include "engine/audio/AudioSystem.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Assets.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/Awaiters.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/ScenePrefab.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/effects/EffectsEmitters.h"
#include "tarnwick/game/ChatManager.h"
#include "tarnwick/game/GameBrannicSupport.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/MatchEventArgs.h"
#include "tarnwick/game/MatchRecord.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/spectator/SpectatorController.h"
#include "tarnwick/game/state/GameRpcHelper.h"
#include "tarnwick/game/state/GameStateMachine.h"
#include "tarnwick/game/state/LevelUpState.h"
#include "tarnwick/game/state/NextLevelVoteRpcHelper.h"
#include "tarnwick/game/state/NextLevelVotingState.h"
#include "tarnwick/game/state/RewardState.h"
#include "tarnwick/game/state/WaitForNextGameState.h"
#include "tarnwick/game/ui/GameLogsView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/PauseView.h"
#include "tarnwick/game/ui/TeamSelectView.h"
#include "tarnwick/game/ui/chat/ChatView.h"
#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/game/ui/radar/RadarManager.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/level/AmbientSound.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/ragdoll/RagdollManager.h"
#include "tarnwick/profile/ProfileManager.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/settings/SettingsController.h"
#include "tarnwick/ui/BackKey.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameController, _teamCollisionOn, _friendlyFireOn, _maxPlayers, _levelUpXpMultiplier, _rewardDuration,
       _nextLevelVotingDuration, _waitForNextGameTime, _rewardMinPlayTime, _goodGameDropPlaces, _maxSessionId,
       _ambientSoundEvent)

// --- The match ---

std::string GameController::GameModeName() const {
    return RoomProps::GetGameModeName(RoomService::CurrentRoom());
}
std::string GameController::LevelName() const {
    return RoomProps::GetLevelName(RoomService::CurrentRoom());
}
State::IGameState* GameController::CurrentState() const {
    return _stateMachine ? _stateMachine->CurrentState() : nullptr;
}
uint8_t GameController::CurrentStateId() const {
    const State::IGameState* const state = CurrentState();
    return state ? state->Id() : State::StateIds::None;
}

void GameController::RaiseMatchClosing() {
    _matchClosing.Invoke({});
}
void GameController::RaiseMatchEnded() {
    _matchEnded.Invoke({});
}

// --- Set-up ---

Routine GameController::Initialize(AssetRef<Level::LevelDefinition> level) {
    if (!level) throw ArgumentNullError("a match needs a level");
    if (_instance) throw InvalidOperationError("another match is running");
    _instance = this;
    _level = level;
    if (!_ambientSoundEvent.empty()) {
        _ambientSound = AudioSystem::Current().CreateInstance(_ambientSoundEvent);
        _ambientSound->Start();
    }
    LoadWeaponParameters();
    SetupCameras();
    SetupManagers();
    SetupSounds();
    Sound::AmbientSound::Prepare();
    for (const Ref<SceneObject>& extra : Assets::LoadAll<SceneObject>("Levels/Extras")) {
        Copy(extra, GetTransform());
    }
    SetupSpawnPoints();
    FindLevelObjects();
    RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(this));
    ServiceScreens::Match = Ref<ServiceMatch>(this);
    GetObject()->AddComponent<GameBrannicSupport>();
    if (MatchRecord::IsWanted()) GetObject()->AddComponent<MatchRecord>();
    StartRoutine(PlayerProps::UpdatePingRoutine());
    co_yield LoadViewsRoutine();

    SetupViews();
    _matchStarted.Invoke(MatchStartedArgs(GameModeName(), LevelName(), _maxPlayers));
}

void GameController::SetupManagers() {
    Effects::EffectsEmitters::Setup(_mainCamera);
    if (!Main::Inventory::InventoryManager::HasInstance()) {
        Main::Inventory::InventoryManager::InitializeInstance();
    }
    if (!Profile::ProfileManager::HasInstance()) Profile::ProfileManager::InitializeInstance();

    const int teamSize = _maxPlayers / 2;
    const Player::PlayerCharacters &ct = _level->GetCtCharacters(), &tr = _level->GetTrCharacters();
    Inventory::WeaponManager::Instance()->Create(GetAllWeaponParameters(), teamSize);
    Player::RagdollManager::Instance()->Initialize(ct, tr, teamSize, true);
    const auto players = Player::PlayerManager::Instance();
    players->Initialize(_level->GetCtArms(), ct, _level->GetTrArms(), tr, teamSize);
    players->AddPlayerListener(Ref<Player::PlayerEventsListener>(this));
    AvatarSupport::Instance()->Initialize(_maxPlayers);
    Player::Hit::HitManager::Instance()->SetFriendlyFire(_friendlyFireOn);
    Player::Hit::HitManager::Instance()->EnableHitLimits();

    _networkPool = std::make_shared<Player::PlayerPrefabPool>();
    RegisterNetworkObjects(*_networkPool);
    RoomService::Client().SetObjectPool(_networkPool.get());
    Voice::VoiceManager::Instance()->Initialize(*_networkPool);
}

void GameController::RegisterNetworkObjects(NetworkObjectPool& pool) {
    pool.RegisterPrefab<State::GameRpcHelper>();
    pool.RegisterPrefab<State::NextLevelVoteRpcHelper>();
    if (HasWeaponBuy() || UsesWeaponDrops()) pool.RegisterPrefab<Inventory::WeaponDropManager>();
    pool.RegisterPrefab<Radar::RadarManager>();
    pool.RegisterPrefab<ChatManager>();
}

Routine GameController::LoadViewsRoutine() {
    _canvas = ComponentExtensions::GetRequiredComponent<Canvas>(SceneObject::Find("Canvas"));
    const Ref<Transform> parent = _canvas->GetTransform();
    const Ref<ScenePrefab> screens = ScenePrefab::Instance();
    co_yield screens->LoadRoutine<Game::GameView>(SectionNames::GameView);
    co_yield screens->LoadRoutine<Settings::SettingsController>(SectionNames::Settings);
    // The first sibling is drawn behind the others.
    _settings = screens->TakeComponent<Settings::SettingsController>(parent, true);
    _settings->GetTransform()->SetAsFirstSibling();
    _settings->Init();
    _gameView = screens->TakeComponent<Game::GameView>(parent, true);
    _gameView->GetTransform()->SetAsFirstSibling();
    co_yield Controls::PlayerControls::RunTransformRoutine(parent);
    _controls = Controls::PlayerControls::Instance();
    _controls->SetInputHandler(
        {this, [this](const Player::PlayerInputSnapshot& input) { OnPlayerInput(input); }});
    if (PlayerProps::IsSimulated(GetLocalRoomPlayer())) {
        _controls->SetSourceType(Controls::InputSourceType::InputSimulator);
    }
    _controls->GetTransform()->SetAsFirstSibling();
    _controls->SetPlayer(nullptr);
    co_yield _gameView->InitializeRoutine();
}

Routine GameController::WaitForSceneObjects() {
    co_yield SceneObjectsRoutine();
}

Routine GameController::SceneObjectsRoutine() {
    co_yield State::GameRpcHelper::InstantiationRoutine({});
    co_yield State::NextLevelVoteRpcHelper::InstantiationRoutine({});
    if (UsesWeaponDrops()) {
        co_yield Inventory::WeaponDropManager::PrepareDrops(GetAllWeaponParameters());
        Inventory::WeaponDropManager::Instance()->SetDropSettings(Ref<Inventory::DropNotifications>(this));
    }
    co_yield Radar::RadarManager::InstantiationRoutine({});
    OnSceneObjectsReady();
    co_yield ChatManager::InstantiationRoutine({});
    SubscribeChat();
}

void GameController::BeginMatch() {
    SubscribeHits();
    SetupSpectator();
    CreateStateMachine();
    StartStateMachine();
    Sound::AmbientSound::Play();
}

void GameController::SubscribeHits() {
    Player::Hit::HitManager::Instance()->AddHitListener(Ref<Player::Hit::HitEventsListener>(this));
}

// --- The course of the match ---

void GameController::CreateStateMachine() {
    _stateMachine =
        std::make_shared<State::GameStateMachine>(CreateStateFactory(), Ref<State::GameStateListener>(this));
    SetupStateMachine(*_stateMachine);
    _stateMachine->BindStates(this);
}

void GameController::AddEndStates(State::GameStateMachine& machine, float levelUpDuration) {
    _rewardState =
        std::make_shared<State::RewardState>(_rewardDuration, _rewardMinPlayTime, _goodGameDropPlaces);
    machine.AddState(std::make_shared<State::LevelUpState>(levelUpDuration));
    machine.AddState(_rewardState);
    machine.AddState(std::make_shared<State::NextLevelVotingState>(_nextLevelVotingDuration));
    machine.AddState(std::make_shared<State::WaitForNextGameState>(_waitForNextGameTime, _maxSessionId));
}

void GameController::StartStateMachine() {
    if (_stateMachineRoutine) return Log::Of<GameController>().Error("the match is running already");
    _stateMachineRoutine = StartRoutine(_stateMachine->Run());
}
void GameController::StopStateMachine() {
    if (!_stateMachineRoutine) return Log::Of<GameController>().Error("the match is not running");
    _stateMachineRoutine.Stop();
}

void GameController::EachFrame() {
    // Keep a dead player's mouse captured: it could leave the window before the respawn.
    if (!_localPlayer) {
        const bool plays =
            (_deathRoutine || _isSpawning) && _controls->SourceType() == Controls::InputSourceType::Keyboard;
        Input::SetMouseCaptured(plays && !_controls->IsInputLocked());
    }
    if (!_stateMachineRoutine) return;
    const Ref<Skerrow>& service = Skerrow::Instance();
    if (!RoomService::Client().InRoom() || (service && !service->IsConnected())) {
        StopStateMachine();
        GameManager::Instance()->Reconnect();
        return;
    }
    if (LevelName() != _level->Name()) GameManager::Instance()->ReloadGame();
    // The final scoreboard covers the pause button, which usually handles this key.
    if (CurrentStateId() == State::StateIds::Statistics && BackKey::IsPendingFor(*_statisticsView)) {
        BackKey::Consume();
        _pauseView->Show();
    }
}

void GameController::OnStateMachineStarted() {
    if (!IsTeamSelectEnabled() || IsDecided()) return;
    if (PlayerProps::IsSimulated(GetLocalRoomPlayer())) return AssignTeamAutomatically();
    _teamSelectView->Show();
}

void GameController::OnStateEntered(State::IGameState& state) {
    if (!IsDecided()) return;
    Guard("reading a match's results", [this] { _rewardState->ReadResults(); });
    // For players who rejoin after the states that usually do this.
    if (state.Id() > State::StateIds::LevelUp) ClaimExperience();
    if (state.Id() > State::StateIds::Reward) _rewardState->GrantRewards();
    // Close everything that would cover the results.
    EndDeathSequence();
    _spectator->CancelSpectatorMode();
    _teamSelectView->Hide();
    if (_teamSelectItem) _teamSelectItem->SetActive(false);
}

void GameController::OnStateMachineFinished() {
    RaiseMatchEnded();
    GameManager::Instance()->FinishGame();
}

void GameController::OnMasterSilent() {
    ClaimEarnings();
    GameManager::Instance()->LeaveStalledMatch();
}

void GameController::ClaimEarnings() {
    if (CurrentStateId() <= State::StateIds::Starting) return;
    ClaimExperience();
    _rewardState->GrantRewards();
}

void GameController::ClaimExperience() {
    using namespace ServiceProtocol;
    if (!GameManager::Instance()->IsPublic() || std::exchange(_hasClaimedExperience, true)) return;
    Detach(MatchClaims::Claim(JsonMap{{Key::Kind, Request::MatchXp}, {Key::Experience, GetLevelUpXp()}}));
}

// --- From the room ---

void GameController::OnRoomPropertiesChanged(const Realtime::TableRef& changes) {
    for (const Team team : {Team::Ct, Team::Tr}) {
        if (_areViewsReady && changes->Contains(RoomProps::TeamScoreKey(team))) OnTeamScoreChanged(team);
    }
    if (!changes->Contains(RoomProps::StateKey)) return;
    // The state machine's own routine is stopped while the player service is disconnected. But the player is
    // still in the room, and must not miss the money for a round or the next respawn.
    if (_stateMachine && IsActiveAndEnabled()) _stateMachine->OnRoomState();
}

void GameController::OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) {
    const auto player = playerAndChanges->at(0).As<RoomPlayer>();
    const auto changes = playerAndChanges->at(1).As<Realtime::TableRef>();
    if (!player || !changes) return;
    if (!_areViewsReady) return;
    _gameView->DispatchPropertiesChanged(player, changes);
    if (changes->Contains(PlayerProps::TeamKey)) OnPlayerTeamChanged(player);
}

void GameController::OnPlayerEntered(const RoomPlayer& player) {
    ShowPlayerJoinedOrLeft(player, LocalizationTerms::Category10::Text4());
    if (RoomService::Client().IsMaster()) Detach(CheckAdmission(player));
}
void GameController::OnPlayerLeft(const RoomPlayer& player) {
    ShowPlayerJoinedOrLeft(player, LocalizationTerms::Category10::Text1());
}

void GameController::ShowPlayerJoinedOrLeft(const RoomPlayer& player,
                                            const std::optional<std::string>& text) {
    if (!_areViewsReady) return;
    _gameView->DispatchPropertiesChanged(nullptr, nullptr);
    _gameLogsView->AddPlayerLog(player, text.value_or(""));
    _chatView->Refresh();
}

Task<> GameController::CheckAdmission(RoomPlayer player) {
    using namespace ServiceProtocol;
    const Ref<GameController> self(this);
    // Wait first: a player who keeps joining and leaving would use up this client's requests to the service.
    co_await Awaiters::Seconds(1);
    const Realtime::Client& client = RoomService::Client();
    if (!self || !client.InRoom() || client.FindPlayer(player->ActorNumber()) != player) co_return;
    const std::string name = player->Name();
    if (!_refusedNames.Contains(name)) {
        const Ref<Skerrow> service = Skerrow::Instance();
        if (!service) co_return;
        const Json answer = co_await service->Request(JsonMap{{Key::Kind, Request::Admit},
                                                              {Key::Player, name},
                                                              {Key::Room, RoomService::CurrentRoom().name},
                                                              {Key::Flag, 0}});
        const Json* const result = answer.IsMap() ? answer.AsMap().Find(Key::Result) : nullptr;
        // Nobody is kicked just because the service was briefly unreachable.
        const bool isRefused = result && result->ToInt32() != 0;
        if (!self || !isRefused) co_return;
        _refusedNames.Add(name);
    }
    // In the next room, the same actor number belongs to somebody else.
    if (RoomService::Client().FindPlayer(player->ActorNumber()) == player) {
        RoomService::Client().CloseConnection(player);
    }
}

// --- From the player service ---

void GameController::OnChatMessage(const std::string& text, const Realtime::MessageInfo& info,
                                   bool isForTeam) {
    if (!ChatManager::HasInstance()) return;
    if (isForTeam) {
        ChatManager::Instance()->OnTeamMessage(text, info);
    } else {
        ChatManager::Instance()->OnAllMessage(text, info);
    }
}

void GameController::KickPlayer(const std::string& userId) {
    Realtime::Client& client = RoomService::Client();
    if (!client.IsMaster()) return;
    const RoomPlayers players = RoomService::Players();
    const auto found =
        std::ranges::find_if(players, [&](const RoomPlayer& player) { return player->UserId() == userId; });
    if (found != players.end()) client.CloseConnection(*found);
}

// --- The end ---

void GameController::CloseMatch() {
    if (!GetObject()->IsActiveSelf()) return;  // already closed, to search for another match
    Guard("the end of a match", [this] { RaiseMatchClosing(); });
    // Otherwise the player keeps playing behind the loading screen, and a captured mouse cannot click its
    // button.
    if (_controls) _controls->LockInput(this);
    GetObject()->SetActive(false);
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
}

void GameController::WhenDisabled() {
    Input::SetMouseCaptured(false);  // a player who leaves while dead needs the mouse in the menu
}

void GameController::WhenDestroyed() {
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
    if (_networkPool) {
        _networkPool->ClearPrefabCache();
        RoomService::Client().SetObjectPool(nullptr);
    }
    if (_ambientSound) {
        _ambientSound->Stop();
        _ambientSound->Release();
    }
    for (const auto& [path, sound] : _soundEvents) sound->Release();
}

}  // namespace Vornhelm::Tarnwick::Game
