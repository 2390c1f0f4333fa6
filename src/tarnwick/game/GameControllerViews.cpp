#include "engine/audio/AudioSource.h"
#include "engine/drawing/Camera.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/controls/hud/HUDView.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/effects/camera/KillCamera.h"
#include "tarnwick/effects/camera/PlayerSpawnEffect.h"
#include "tarnwick/game/ChatManager.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/spectator/SpectatorController.h"
#include "tarnwick/game/spectator/SpectatorView.h"
#include "tarnwick/game/state/StateIds.h"
#include "tarnwick/game/ui/GameLogsView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/KillLogView.h"
#include "tarnwick/game/ui/PauseButton.h"
#include "tarnwick/game/ui/PauseMenuView.h"
#include "tarnwick/game/ui/PauseView.h"
#include "tarnwick/game/ui/PersonalGameStatsView.h"
#include "tarnwick/game/ui/ScreenshotView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/game/ui/TeamSelectView.h"
#include "tarnwick/game/ui/buy/WeaponBuyButton.h"
#include "tarnwick/game/ui/buy/WeaponBuyView.h"
#include "tarnwick/game/ui/chat/AlertView.h"
#include "tarnwick/game/ui/chat/ChatButton.h"
#include "tarnwick/game/ui/chat/ChatView.h"
#include "tarnwick/game/ui/final/WhoKillView.h"
#include "tarnwick/game/ui/players/StatisticsButton.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/game/ui/radar/RadarButton.h"
#include "tarnwick/game/ui/radar/RadarView.h"
#include "tarnwick/game/voice/VoiceButton.h"
#include "tarnwick/game/voice/VoiceChatView.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/level/SpawnPointChooser.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/PlayerRowComparer.h"
#include "tarnwick/settings/SettingsController.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game {

using Terms = LocalizationTerms;
using Voice::VoiceManager;

// --- Cameras ---

void GameController::SetupCameras() {
    _fpsCamera = Copy(ResourceLoader::Load<Camera>(Player::PlayerPaths::FirstPersonCamera));
    _fpsCamera->GetObject()->SetActive(false);  // until there are hands to show
    _mainCamera = Copy(ResourceLoader::Load<Camera>(Player::PlayerPaths::MainCamera));
    const Ref<SceneObject> object = _mainCamera->GetObject();
    _audioSource = object->AddComponent<AudioSource>();
    _killCamera = object->AddComponent<Effects::KillCamera>();
    _spawnEffect = object->AddComponent<Effects::PlayerSpawnEffect>();
}

void GameController::PlaceMainCameraAtSpawn() {
    const Vector3 place = ChooseSpawnPoint().Position();
    _mainCamera->GetTransform()->SetPosition(place + 2 * Vector3::Up);
    _mainCamera->GetTransform()->LookAt(place);
}

void GameController::SetupSpectator() {
    _spectator = GetObject()->AddComponent<SpectatorController>();
    _spectator->SetCameras(_fpsCamera, _mainCamera);
    _spectator->SetModeChangedHandler({this, [this](bool isOn) {
                                           if (!isOn) _spectatorView->Hide();
                                       }});
    _spectator->SetCancelledHandler({this, &GameController::OnSpectatingCancelled});
    _spectator->SetTargetChangedHandler(
        {this, [this](const RoomPlayer& target) { _spectatorView->ShowTarget(target); }});
    _spectatorView->SetNextHandler({_spectator.Get(), &SpectatorController::Next});
    _spectatorView->SetPreviousHandler({_spectator.Get(), &SpectatorController::Previous});
}

// --- Views ---

void GameController::SetupViews() {
    const auto take = [this](auto&... views) {
        ((views = _gameView->GetView<std::remove_reference_t<decltype(*views)>>()), ...);
    };
    take(_teamSelectView, _weaponBuyView, _weaponBuyButton, _statisticsView, _statisticsButton, _alertView,
         _teamGameStatsView, _personalGameStatsView, _killLogView, _pauseButton, _pauseView, _screenshotView,
         _whoKillView, _spectatorView, _voiceButton, _voiceChatView, _chatButton, _chatView, _gameLogsView,
         _radarView, _radarButton);
    _areViewsReady = true;
    SetupWeaponBuy();
    SetupStatistics();
    SetupTeamSelect();
    SetupPauseMenu();
    SetupPersonalStats();
    SetupRadar();
    SetupGameLogs();
    SetupVoiceAndChat();
    RegisterHudComponents();
}

Action<bool> GameController::CreateInputLockHandler(const Ref<Component>& owner) const {
    return {owner.Get(), [controls = _controls, owner = owner.Get()](bool isShown) {
                if (!controls) return;
                if (isShown) {
                    controls->LockInput(owner);
                } else {
                    controls->UnlockInput(owner);
                }
            }};
}

void GameController::SetupStatistics() {
    _statisticsView->SetGameModeAndLevel(GameModes::GetLocalizedName(GameModeName()),
                                         _level->GetDisplayName());
    _statisticsView->SetComparer(CreatePlayerComparer());
    _statisticsButton->Show();
    _statisticsButton->SetPressedHandler({_statisticsView.Get(), &View::Show});
    _statisticsButton->SetReleasedHandler({this, [this] {
                                               // From that state on, the scoreboard is part of the results.
                                               if (CurrentStateId() < State::StateIds::Statistics) {
                                                   _statisticsView->Hide();
                                               }
                                           }});
}
std::shared_ptr<const PlayerRowComparer> GameController::CreatePlayerComparer() const {
    return std::make_shared<PlayerRowComparer>();
}

void GameController::ShowTeamScores() {
    const Realtime::Room& room = RoomService::CurrentRoom();
    const int ct = RoomProps::GetTeamScore(room, Team::Ct), tr = RoomProps::GetTeamScore(room, Team::Tr);
    _teamGameStatsView->SetCtScore(ct);
    _statisticsView->SetCtScore(ct);
    _teamGameStatsView->SetTrScore(tr);
    _statisticsView->SetTrScore(tr);
}

void GameController::SetupTeamSelect() {
    _teamSelectView->Bind(this);
    _teamSelectView->SetBackground(_level->GetFullScreenImage());
    _teamSelectView->AddVisibilityChangedHandler(CreateInputLockHandler(_teamSelectView));
}

void GameController::SetupPauseMenu() {
    _pauseButton->Show();
    _pauseButton->SetClickHandler({_pauseView.Get(), &View::Show});
    _pauseView->AddVisibilityChangedHandler(CreateInputLockHandler(_pauseView));
    _pauseView->AddVisibilityChangedHandler(
        {this, [this](bool isShown) { _pauseButton->SetShown(!isShown); }});

    const Ref<PauseMenuView>& menu = _pauseView->GetMenu();
    if (!menu) return;
    menu->AddItem(Terms::MatchMenu::Text1().value_or(""), {_pauseView.Get(), &View::Hide}, Key::Escape);
    if (IsTeamSelectEnabled()) {
        const Action<> choose(this, [this] {
            _pauseView->Hide();
            _teamSelectView->Show();
        });
        _teamSelectItem = menu->AddItem(Terms::MatchMenu::Text2().value_or(""), choose)->GetObject();
    }
    // Open the settings once to create their tabs, before adding the handler: it would show the pause view.
    _settings->Open();
    _settings->Close();
    _settings->AddOpenedChangedHandler(
        {this, [this](bool isOpen) { _pauseView->GetObject()->SetActive(!isOpen); }});
    menu->AddItem(Terms::MatchMenu::Text3().value_or(""), {this, [this] { _settings->Open(); }});
    menu->AddItem(Terms::MatchMenu::Text4().value_or(""), {this, [this] {
                                                               GameManager::Instance()->ConfirmExit();
                                                               _pauseView->Hide();
                                                           }});
}

Ref<Tarnwick::UI::Dialog> GameController::CreateLeaveConfirmDialog() {
    return Dialogs::CreateConfirm(Terms::Common::Text1(), Terms::Service::Text7());
}

void GameController::SetupPersonalStats() {
    _personalGameStatsView->SetComparer(CreatePlayerComparer());
}

void GameController::SetupRadar() {
    _radarView->SetLevel(_level->GetSchema(), _maxPlayers);
    _radarButton->Show();
    _radarButton->SetPressedHandler({_radarView.Get(), [this] { _radarView->SetFullVersion(true); }});
    _radarButton->SetReleasedHandler({_radarView.Get(), [this] { _radarView->SetFullVersion(false); }});
}

void GameController::SetupGameLogs() {
    _gameLogsView->Show();
}

void GameController::SetupVoiceAndChat() {
    const Ref<VoiceManager> voice = VoiceManager::Instance();
    _voiceButton->SetPressedHandler({voice.Get(), &VoiceManager::StartSpeaking});
    _voiceButton->SetReleasedHandler({voice.Get(), &VoiceManager::StopSpeaking});
    _voiceButton->SetShown(voice->IsEnabled());
    voice->SetEnabledChangedHandler({_voiceButton.Get(), &View::SetShown});
    const Action<const RoomPlayer&> refresh(_voiceChatView.Get(),
                                            [this](const RoomPlayer&) { _voiceChatView->Refresh(); });
    voice->AddPlayerStoppedSpeaking(refresh);
    voice->AddPlayerStartedSpeaking(refresh);
    _voiceChatView->Show();

    _chatButton->Show();
    _chatButton->SetPressedHandler({_chatView.Get(), &View::Show});
    _chatView->Hide();
    _chatView->AddVisibilityChangedHandler(CreateInputLockHandler(_chatView));
}

void GameController::RegisterHudComponents() {
    for (const auto& component : GetHudComponents()) _controls->HudView()->AddComponent(component);
}
std::vector<Ref<Tarnwick::Controls::IHudComponent>> GameController::GetHudComponents() const {
    return {_radarView};
}

// --- Chat and log ---

void GameController::SubscribeChat() {
    const Ref<ChatManager> chat = ChatManager::Instance();
    chat->AddMessageListener({this, [this](const RoomPlayer& author, const std::string& text, bool isForAll) {
                                  _gameLogsView->AddPlayerMessage(author, text, isForAll);
                              }});
    chat->AddMuteListener({this, [this](const RoomPlayer& player, bool isMuted) {
                               if (isMuted) {
                                   VoiceManager::Instance()->Mute(player);
                               } else {
                                   VoiceManager::Instance()->Unmute(player);
                               }
                               if (_statisticsView->IsShown()) _statisticsView->RefreshAll();
                           }});
}

void GameController::OnPlayerTeamChanged(const RoomPlayer& player) {
    if (PlayerProps::HasTeam(player)) {
        const auto text = PlayerProps::IsCt(player) ? Terms::Category10::Text2() : Terms::Category10::Text3();
        _gameLogsView->AddPlayerLog(player, text.value_or(""));
    }
    _chatView->Refresh();
}

}  // namespace Vornhelm::Tarnwick::Game
