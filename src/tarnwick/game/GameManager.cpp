#include "tarnwick/game/GameManager.h"

#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawingSystem.h"
#include "engine/drawing/Sprite.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"
#include "realtime/Times.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/CoroutineAsyncBridge.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/MatchFiles.h"
#include "tarnwick/game/MatchShaders.h"
#include "tarnwick/game/ReconnectDialog.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/game/ui/LevelLoadingView.h"
#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/room/RoomOperations.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/settings/LoaderSettings.h"
#include "tarnwick/settings/VideoSettingsStore.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameManager, _loadingView, _reconnectDialog, _unloadAtlas)

namespace {

using Terms = LocalizationTerms;

constexpr int RoomRate = 15;  // per second

const Log& Logger() {
    return Log::Of<GameManager>();
}

/// Awaits a step whose failure must not keep the next steps from running.
template <class Step>
Task<> Attempt(Step step) {
    try {
        co_await step;
    } catch (const Room::RoomOperationException& failure) {
        Journal::Info(failure.Message());  // a lost connection is not a bug
    } catch (...) {
        Logger().Error(std::current_exception());
    }
}

/// Leaves for good: a mere disconnect would keep the player's place and character for a while.
Task<> LeaveRoom() {
    const Realtime::Client& client = RoomService::Client();
    if (!client.InRoom()) co_return;
    Player::PlayerPropertyKeys::ClearProperties(client.LocalPlayer());
    co_await Attempt(RoomOperations::LeaveRoom());
}

/// Whether the player service is connected. Also true in test matches, which have none.
bool IsServiceConnected() {
    return !Skerrow::Instance() || Skerrow::Instance()->IsConnected();
}

/// The match needs the room, and the player's own data needs the service.
bool IsConnected() {
    return RoomService::Client().InRoom() && (!Skerrow::Instance() || Skerrow::Instance()->IsSignedIn());
}

/// Whether the master client is in the player's party, which may be playing in a public match.
bool IsMasterInOwnParty() {
    const Ref<Skerrow> service = Skerrow::Instance();
    const RoomPlayer master = RoomService::Client().Master();
    return service && master && service->IsInOwnLobby(master->UserId());
}

/// Returns false if no other member is playing, or if their room cannot be entered or has kicked the player.
Task<bool> JoinParty(std::string kickedFrom, CancellationToken cancellation) {
    const auto room = Skerrow::Instance() ? Skerrow::Instance()->FindPartyRoom() : nullptr;
    if (!room || room->RoomName == kickedFrom) co_return false;
    const auto request = std::make_shared<JoinRoomRequest>(room->RoomName);
    request->SetLocalPlayer();
    try {
        co_await RoomClient::JoinRoom(room->Region, request, nullptr, cancellation);
    } catch (const Room::RoomOperationException& failure) {
        Journal::Info(failure.Message());
        co_return false;
    }
    co_return true;
}

}  // namespace

// --- Entering a match ---

void GameManager::StartGame(PlayerAttributes attributes, ExitHandler exitHandler) {
    if (!exitHandler) throw ArgumentNullError("a match needs an exit handler");
    _attributes = std::move(attributes);
    _exitHandler = std::move(exitHandler);
    _instance = nullptr;  // the last match's instance is destroyed with its scene
    ServiceScreens::LeaveMatch = &GameManager::Leave;
    MatchFiles::ReadAhead();
    Realtime::Client& client = RoomService::Client();
    client.SetMessageQueueRunning(false);
    client.SetSendRate(RoomRate);
    client.SetSerializationRate(RoomRate);
    if (const Realtime::Room* const room = client.CurrentRoom()) {
        MatchClaims::EnterMatch(Format("{0}%{1}", RoomProps::GetRegion(*room), room->name));
    }
    Scene::Load(SectionNames::Game);
    Detach(ExitIfSceneFails(Scene::Active()));
}

Task<> GameManager::ExitIfSceneFails(std::shared_ptr<Scene> former) {
    // The scene changes at the end of a frame, and that frame may not have started yet.
    for (int i = 0; i < 2; i++) co_await AsyncDialogs::WaitOneFrame();
    if (!former->IsLoaded()) co_return;
    MatchFiles::Drop();
    co_await Attempt(RoomClient::Leave());
    ServiceScreens::LeaveMatch = nullptr;
    // Pass true: the player has not left early, and is not asked whether to leave the party.
    _exitHandler(true, std::exchange(_pendingExitReason, {}).value_or(*Terms::Category9::Text1()));
}

void GameManager::RestartGame() {
    if (!_attributes) throw ArgumentNullError("the player has left the match");
    StartGame(*_attributes, _exitHandler);
}

Ref<GameManager> GameManager::Instance() {
    if (!_instance) throw InvalidOperationError("no match is loaded");
    return _instance;
}
bool GameManager::HasInstance() {
    return bool(_instance);
}

void GameManager::WhenStarted() {
    _instance = this;
    _startTime = Clock::Time();
    _loadingView->SetCancelAction({this, [this] { Exit(false); }});
    if (_pendingExitReason) return ExitWithError(*std::exchange(_pendingExitReason, {}));
    const Realtime::Client& client = RoomService::Client();
    if (!client.InRoom()) {
        const bool hadRoom = client.LocalPlayer()->ActorNumber() > 0;
        if (hadRoom) return Detach(ReconnectWhileEntering());  // lost on the way here
        return ExitWithError(*Terms::MatchErrors::NoRoom());
    }
    try {
        const Realtime::Room& room = RoomService::CurrentRoom();
        _level = Level::LevelCatalog::FindByName(RoomProps::GetLevelName(room));
        _gameMode = GameModes::Load(RoomProps::GetGameModeName(room));
        _roomName = room.name;
        _region = RoomProps::GetRegion(room);
        _sandboxFlag = RoomProps::GetSandboxFlag(room);
        _access = RoomProps::GetRoomAccess(room);
        if (!_attributes) throw InvalidOperationError("a match begins with StartGame");
        ApplyAttributes(*_attributes);
        Device::Current().screen.sleep = Screen::Sleep::Never;
        _enterRoutine = StartRoutine(EnterRoutine());
    } catch (const std::exception&) {
        Logger().Error(std::current_exception());
        ExitWithError(*Terms::Category9::Text1());
    }
}

void GameManager::ApplyAttributes(const PlayerAttributes& attributes) {
    Realtime::Client& client = RoomService::Client();
    const RoomPlayer& player = client.LocalPlayer();
    Player::PlayerPropertyKeys::ClearProperties(player);
    client.SetNickName(attributes.Name());
    PlayerProps::SetUid(player, attributes.Uid());
    PlayerProps::SetBadgeId(player, attributes.BadgeId());
    PlayerProps::SetSimulated(player, attributes.Simulated());
    AvatarSupport::SetLocalAvatar(attributes.Avatar());
}

void GameManager::EachFrame() {
    // Once the match has started, the controller watches the connection.
    if (_enterRoutine && !_isReconnecting && !RoomService::Client().InRoom())
        Detach(ReconnectWhileEntering());
}

Routine GameManager::EnterRoutine() {
    std::exception_ptr failure;
    try {
        co_yield LoadLevelRoutine();
        co_yield ActivateRoutine();
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure) co_return;
    Logger().Error(failure);
    ExitWithError(*Terms::Category9::Text1());
}

Routine GameManager::LoadLevelRoutine() {
    _loadingView->SetLevel(*_level);
    _loadingView->SetGameMode(*_gameMode);
    _loadingView->Show();
    _loadingView->SetText(Terms::Common::Text4().value_or(""));
    co_yield UnloadMenuRoutine();
    _loadingView->SetText(Terms::Session::Text2().value_or(""));
    co_yield Wait::Frame();

    Settings::LoaderSettings::EnsureInitialized();
    Settings::VideoSettingsStore::Instance().ApplyResolution();
    const auto loading = Scene::LoadInBackground(_level->GetSceneName());
    for (; !loading->IsDone(); co_yield Wait::Frame()) _loadingView->SetProgress(loading->Progress());

    _controller = Copy(_gameMode->GetController());
    if (const Ref<Camera> camera = Camera::Main()) Destroy(camera->GetObject());
    co_yield _controller->Initialize(_level);
    while (!GetWorld().System<MatchShaders>().AreReady()) co_yield Wait::Frame();
    co_yield GetWorld().System<DrawingSystem>().Prepare();  // so that nothing stalls when first seen
    MatchFiles::DropMenuPictures();  // including those just loaded by the list of all items
    MatchFiles::Drop();
    // Prepare the views that the player opens later, or first sees when aiming or dying.
    const RoutineHandle painting = StartRoutine(RectangleOf(*_loadingView).GetCanvas()->PrepareRoutine());
    co_yield Wait::Seconds(0.1f);
    while (painting) co_yield Wait::Frame();
    RoomService::Client().SetMessageQueueRunning(true);
}

Routine GameManager::UnloadMenuRoutine() {
    for (const AssetRef<Sprite>& sprite : Assets::InMemory<Sprite>()) {
        const std::string texture = sprite->GetTexture() ? sprite->GetTexture()->Name() : std::string();
        const bool isMenus = std::ranges::any_of(
            _unloadAtlas, [&](const std::string& part) { return texture.find(part) != std::string::npos; });
        if (isMenus) Assets::Unload(sprite.Shared());
    }
    co_yield Assets::UnloadUnused();
}

Routine GameManager::ActivateRoutine() {
    _loadingView->SetProgress(1);
    _loadingView->SetText(Terms::Session::Text1().value_or(""));
    const Realtime::Client& client = RoomService::Client();
    // The master client sets the match's state.
    const auto hasState = [&client] {
        return client.IsMaster() ||
               (client.InRoom() && RoomProps::GetStateId(RoomService::CurrentRoom()) != 0);
    };
    RoutineHandle watching = StartRoutine(WatchMasterRoutine());
    while (!hasState()) co_yield Wait::Frame();
    co_yield _controller->WaitForSceneObjects();
    while (_isReconnecting || !client.InRoom()) co_yield Wait::Frame();
    watching.Stop();

    _loadingView->Hide();
    _controller->BeginMatch();
    Scene::SetActive(Scene::Find(_level->GetSceneName()));
    if (_access == RoomAccess::Public) StartRoutine(ExpectedUsersRoutine());
}

Routine GameManager::WatchMasterRoutine() {
    // Friends wait for each other. Otherwise, the master client gets as long as this device took to load: it
    // joined earlier, but if all devices are slow, it may still be loading.
    constexpr float minTimeout = 4, timeoutWithFriends = 30;  // seconds
    const bool isAmongFriends = _access != RoomAccess::Public || IsMasterInOwnParty();
    // Players who leave a stalled match meet in numbered rooms, and wait longer in each of the first four.
    const float timeout = isAmongFriends ? timeoutWithFriends
                                         : std::max(minTimeout, float(Clock::Time() - _startTime)) *
                                               float(RoomClient::MeetingRoomNumber(_roomName));
    for (float waited = 0;; co_yield Wait::Frame()) {
        // While this client is cut off, it cannot hear the master client either.
        if (!_isReconnecting && RoomService::Client().IsServerResponding()) waited += Clock::FrameTime();
        if (waited > timeout) LeaveStalledMatch();
    }
}

Routine GameManager::ExpectedUsersRoutine() {
    Realtime::Client& client = RoomService::Client();
    const auto countExpected = [&client]() -> std::optional<size_t> {
        if (!client.IsMaster()) return std::nullopt;
        return client.CurrentRoom()->expectedUsers.size();
    };
    while (true) {
        const std::optional<size_t> expected = countExpected();
        if (!expected) {
            co_yield Wait::Seconds(3);
            continue;
        }
        if (*expected > 0) {
            co_yield Wait::Seconds(Realtime::ExpectedFriendsTimeout / 1000.f);
            if (countExpected() == expected) client.ClearExpectedUsers();
        }
        co_yield Wait::Seconds(10);
    }
}

void GameManager::WhenDestroyed() {
    if (_instance == Ref<GameManager>(this)) _instance = nullptr;
}

// --- Leaving the match ---

void GameManager::Leave(const std::string& reason) {
    if (_instance) {
        _instance->ExitWithError(reason);
    } else {
        _pendingExitReason = reason;
    }
}

Task<> GameManager::ExitAsync(bool gameFinished, std::optional<std::string> withError) {
    if (!_exitReason) _exitReason = std::move(withError);
    if (!_exit) {
        // Set `_exit` first: code that RunExit stops may call this method again.
        const TaskSource<> end;
        _exit = end.GetTask();
        Detach(RunExit(gameFinished, end));
    }
    return _exit;
}

Task<> GameManager::RunExit(bool gameFinished, TaskSource<> end) {
    _enterRoutine.Stop();
    StopAllRoutines();
    MatchFiles::Drop();
    MatchFiles::FetchMenuPictures();
    _reconnectDialog->Hide();  // it would cover the next dialog
    const Ref<Dialog> wait = Dialogs::ShowMessage(Terms::MatchMenu::Text4(), Terms::Common::PleaseWait());
    if (_controller) _controller->CloseMatch();
    _search.Cancel();
    RoomClient::AbortOperation();  // such as WaitForNextGameState's search
    for (const Routine& routine : std::exchange(_exitRoutines, {})) co_await Attempt(routine);
    if (_joiningAnotherMatch) co_await Attempt(_joiningAnotherMatch);
    co_await LeaveRoom();
    co_await Attempt(RoomClient::Disconnect());
    _attributes.reset();
    ServiceScreens::LeaveMatch = nullptr;
    if (wait) wait->Hide();
    Guard("the end of a match", [&] { _exitHandler(gameFinished, _exitReason); });
    end.TrySetResult();
}

void GameManager::Exit(bool gameFinished) {
    Detach(ExitAsync(gameFinished, std::nullopt));
}
void GameManager::ExitWithError(const std::string& message) {
    Detach(ExitAsync(false, message));
}

Task<bool> GameManager::ConfirmExitAsync() {
    if (_controller) {
        const Ref<Dialog> question = _controller->CreateLeaveConfirmDialog();
        co_await question->WaitForButton();
        if (question->PressedButton() != Dialogs::OkButton()) co_return false;
    }
    co_await ExitAsync(false, std::nullopt);
    co_return true;
}
void GameManager::ConfirmExit() {
    Detach(ConfirmExitAsync());
}

void GameManager::AddExitRoutine(Routine routine) {
    _exitRoutines.push_back(std::move(routine));
}

// --- Joining another room ---

void GameManager::JoinAnotherMatch() {
    JoinAnotherMatch(Terms::Category36::Text1());
}
void GameManager::JoinAnotherMatch(const std::optional<std::string>& reason) {
    if (!_joiningAnotherMatch && !_exit) _joiningAnotherMatch = JoinAnotherMatchAsync(reason.value_or(""));
}

void GameManager::LeaveStalledMatch() {
    Realtime::Client& client = RoomService::Client();
    if (!client.InRoom() || _isReconnecting || _joiningAnotherMatch || _exit) return;
    if (_access != RoomAccess::Public) return ExitWithError(*Terms::MatchErrors::Silent());
    // Hide the room from the player's next searches. They skip it anyway while its match has not begun.
    const bool hasBegun = RoomProps::GetStateId(RoomService::CurrentRoom()) != 0;
    if (!client.IsMaster() && hasBegun) client.SetRoomVisible(false);
    JoinAnotherMatch();
}

Task<> GameManager::JoinAnotherMatchAsync(std::string reason) {
    const auto filter = std::make_shared<RoomSearchFilter>(_gameMode);
    filter->SetFirstFlag(true);
    // Players who are alone may join others who are waiting. With company, that would only mean more waiting.
    const bool isAlone = RoomService::Players().size() == 1;
    const bool hasLostPlace = !RoomService::Client().InRoom();
    const std::string kickedFrom = RoomService::Client().WasKicked() ? _roomName : "";
    filter->SetFormerRoom(_roomName, isAlone ? State::StateIds::FirstBegun : State::StateIds::Warmup);
    filter->SetSecondText(RoomService::Client().LocalPlayer()->Name());
    filter->SetFlag(_sandboxFlag);

    _enterRoutine.Stop();
    _loadingView->SetText(reason);
    _loadingView->Show();
    if (_controller) _controller->CloseMatch();
    StartSearchTimeout();
    try {
        co_await LeaveRoom();
        if (!hasLostPlace || !co_await JoinParty(kickedFrom, _search.Token())) {
            co_await RoomClient::FindRoom(_region, filter, nullptr, _search.Token());
        }
        _search.Token().ThrowIfCancelled();
        RestartGame();
    } catch (const OperationCancelledError&) {
        // The player is leaving the match.
    } catch (const Error& error) {
        Journal::Info(error.Message());
        if (!_exit) ExitWithError(*Terms::MatchErrors::NoneFound());
    }
}

void GameManager::StartSearchTimeout() {
    StartRoutine(SearchTimeoutRoutine());
}

Routine GameManager::SearchTimeoutRoutine() {
    constexpr float timeout = 30;  // seconds, enough for the network to return after a short outage
    co_yield Wait::Seconds(timeout);
    ExitWithError(Terms::Common::Text2().value_or(""));
}

// --- Reconnecting ---

void GameManager::Reconnect() {
    Detach(ReconnectAsync());
}

Task<> GameManager::ReconnectAsync() {
    const Ref<Controls::PlayerControls> controls = _controller->Controls();
    // Otherwise the player keeps running, unseen by the others.
    controls->LockInput(this);
    if (!co_await ReturnToRoom()) co_return;
    controls->UnlockInput(this);
    _controller->StartStateMachine();
    RoomService::Client().SetMessageQueueRunning(true);
}

Task<> GameManager::ReconnectWhileEntering() {
    // While the level is loading, the match has received nothing from the room and can simply restart.
    // Afterwards it only waits for the room's messages.
    const bool isLoading = !RoomService::Client().IsMessageQueueRunning();
    if (isLoading) _enterRoutine.Stop();
    if (!co_await ReturnToRoom()) co_return;
    if (isLoading) {
        RestartGame();
    } else {
        RoomService::Client().SetMessageQueueRunning(true);
    }
}

Task<bool> GameManager::ReturnToRoom() {
    constexpr float timeLimit = Realtime::ReconnectTimeout / 1000.f;  // seconds
    constexpr auto pause = std::chrono::milliseconds(500);
    const Ref<GameManager> self(this);
    _isReconnecting = true;
    _reconnectDialog->Show(timeLimit);
    const double start = Clock::Time();
    Realtime::Client& client = RoomService::Client();
    // False once the room service has reported that the room is gone or the player was kicked.
    const auto canRejoin = [&client] { return client.LocalPlayer()->ActorNumber() > 0; };
    if (!client.InRoom()) co_await Attempt(RoomOperations::Disconnect());
    while (!IsConnected() && canRejoin() && Clock::Time() - start < timeLimit) {
        if (!IsServiceConnected()) {
            Skerrow::Instance()->Connect();
            // Let another client become master in the meantime.
            if (client.IsMaster()) co_await Attempt(RoomOperations::Disconnect());
        }
        co_await Delay(pause);
        if (!self || _exit) co_return false;
        if (client.InRoom() || !IsServiceConnected()) continue;
        bool isBack = false;
        try {
            co_await RoomOperations::ReconnectAndRejoin(false);
            isBack = true;
        } catch (const Error& error) {
            Journal::Info(error.Message());
        }
        if (!isBack) co_await Attempt(RoomOperations::Disconnect());
    }
    if (!self || _exit) co_return false;
    _isReconnecting = false;
    _reconnectDialog->Hide();
    if (IsConnected()) co_return true;
    client.SetMessageQueueRunning(true);
    // Claim nothing before the match is decided: the player may still rejoin it, and can only claim once.
    if (_controller && _controller->IsDecided()) _controller->ClaimEarnings();
    if (!canRejoin() && IsPublic()) {
        JoinAnotherMatch(Terms::MatchErrors::PlaceGone());
    } else {
        ExitWithError(*Terms::MatchErrors::ReconnectFailed());
    }
    co_return false;
}

}  // namespace Vornhelm::Tarnwick::Game
