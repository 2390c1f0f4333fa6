#include "tarnwick/game/state/WaitForNextGameState.h"

#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "realtime/Names.h"
#include "tarnwick/core/Awaiters.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/game/state/NextLevelVoteProps.h"
#include "tarnwick/game/ui/chat/ChatMessagesView.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/final/WaitForNextGameView.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/room/ErrorMessages.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/settings/SettingsController.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::State {

using Realtime::RoomErrorCode;

void WaitForNextGameState::Bind(const Ref<GameController>& controller) {
    MatchEndState::Bind(controller);
    _controller = controller;
    _view = FinalView()->GetResultTab<UI::Final::WaitForNextGameView>();
    _view->Hide();
    _view->BonusButton()->GetObject()->SetActive(false);
}

Realtime::Table WaitForNextGameState::CreateStateProperties() {
    const RoomAccess access = RoomProps::GetRoomAccess(RoomService::CurrentRoom());
    if (access != RoomAccess::Public) {
        throw InvalidOperationError(
            Format("the room is {0}, but only {1} rooms have a next match", access, RoomAccess::Public));
    }
    Realtime::Table properties = GameState::CreateStateProperties();
    RoomProps::WriteNextRoomName(properties, NewGuid());
    return properties;
}

void WaitForNextGameState::Enter() {
    MatchEndState::Enter();
    _view->SetTitle(LocalizationTerms::Service::Text3().value_or(""));
    _view->Show();
    // Open settings would hide the countdown, and unsaved changes would be lost with this match.
    const Ref<Settings::SettingsController> settings = Settings::SettingsController::Instance();
    if (settings && settings->IsOpened() && !Dialogs::IsAnyShown()) settings->AskToClose();

    const Realtime::Room& room = RoomService::CurrentRoom();
    _gameMode = GameModes::Load(RoomProps::GetGameModeName(room));
    _sessionId = RoomProps::GetSessionId(room) + 1;
    _sandboxFlag = RoomProps::GetSandboxFlag(room);
    _region = RoomProps::GetRegion(room);
    _cancellation = CancellationSource();
    GameManager::Instance()->AddExitRoutine(CancelOnExit(shared_from_this()));
    // A modified master client may have left out the room's name or the level. Then each player searches for
    // a match on any level.
    _nextRoomName = RoomProps::GetNextRoomName(room);
    if (!Realtime::IsRoomName(_nextRoomName)) return;  // the server kicks clients that ask for very long ones
    const std::string level = NextLevelVoteProps::ReadChosenLevel(room);
    for (const auto& known : Level::LevelCatalog::FindByMode(_gameMode->GetName())) {
        if (known->GetName() == level) _nextLevel = known;
    }
}

void WaitForNextGameState::Tick() {
    _view->SetTimeLeft(RemainingTime());
    if (!IsTimeOver() || _status != MatchmakingStatus::None) return;
    _status = MatchmakingStatus::InProgress;
    Detach(EnterNextMatch(shared_from_this()));
}

Task<> WaitForNextGameState::EnterNextMatch(Self self) {
    std::exception_ptr error;
    try {
        self->PrepareForMatchmaking();
        GameManager::Instance()->StartSearchTimeout();
        co_await RoomClient::Disconnect();
        const bool isTogether =
            self->_nextLevel && self->_sessionId < self->_maxSessionId && co_await CreateNextRoom(self);
        if (!isTogether) co_await FindNextRoom(self);
        // A player who is leaving right now must not enter the next match.
        self->_cancellation.Token().ThrowIfCancelled();
        GameManager::RestartGame();
    } catch (const OperationCancelledError&) {
        self->_status = MatchmakingStatus::Canceled;
    } catch (...) {
        error = std::current_exception();
    }
    if (error) self->HandleMatchmakingError(error);
}

void WaitForNextGameState::PrepareForMatchmaking() {
    for (const RoomPlayer& player : RoomService::Players()) {
        if (!player->IsLocal()) _otherPlayerIds.push_back(player->UserId());
    }
    Player::PlayerPropertyKeys::ClearProperties(RoomService::Client().LocalPlayer());
    // "Next match starts in" makes no sense without the time.
    _view->SetTitle(LocalizationTerms::Service::Text4().value_or(""));
    _view->HideTimeLeft();
    _controller->CloseMatch();
}

Task<bool> WaitForNextGameState::CreateNextRoom(Self self) {
    const auto options = std::make_shared<CreateRoomOptions>(self->_gameMode);
    options->SetLocalPlayer();
    options->SetLevels({self->_nextLevel});
    options->SetFlag(self->_sandboxFlag);
    options->SetExpectedPlayers(self->_otherPlayerIds);
    options->SetText(self->_nextRoomName);
    options->SetNumber(self->_sessionId);

    while (true) {
        try {
            co_await RoomClient::Create(self->_region, options, nullptr, self->_cancellation.Token());
            co_return true;
        } catch (const Room::RoomCreateFailedException& failure) {
            if (RoomErrorCode(failure.Code()) != RoomErrorCode::GameIdAlreadyExists) co_return false;
        }
        // Another client was faster.
        try {
            if (co_await JoinRoom(self,
                                  RoomClient::ModeQualifiedName(self->_nextRoomName, self->_gameMode))) {
                co_return true;
            }
        } catch (const Room::RoomJoinFailedException& failure) {
            Journal::Info(failure.Message());
            co_return false;
        } catch (const Room::RoomOperationAbortedException& failure) {
            Journal::Info(failure.Message());
            co_return false;
        }
        co_await Awaiters::Seconds(0.5f);
    }
}

Task<bool> WaitForNextGameState::JoinRoom(Self self, std::string roomId) {
    const auto request = std::make_shared<JoinRoomRequest>(roomId);
    request->SetLocalPlayer();
    try {
        co_await RoomClient::JoinRoom(self->_region, request, nullptr, self->_cancellation.Token());
        if (RoomClient::HasPlayableMatch()) co_return true;
        // Any player may have created this room, as all know its name. Hide it from the search.
        RoomService::Client().SetRoomVisible(false);
        co_await RoomClient::Leave();
        throw Room::RoomOperationAbortedException("the next match cannot be played");
    } catch (const Room::RoomJoinFailedException& failure) {
        if (RoomErrorCode(failure.Code()) != RoomErrorCode::GameDoesNotExist) throw;
    }
    co_return false;
}

Task<> WaitForNextGameState::FindNextRoom(Self self) {
    self->_view->SetTitle(ToUpper(LocalizationTerms::Category36::Text1().value_or("")));
    const auto filter = std::make_shared<RoomSearchFilter>(self->_gameMode);
    filter->SetLocalPlayer();
    if (self->_nextLevel) filter->SetLevels({self->_nextLevel});
    filter->SetFlag(self->_sandboxFlag);
    filter->SetFirstFlag(true);  // accept an empty room: players who wait alone are later taken to others
    filter->SetSecondFlag(true);
    co_await RoomClient::FindRoom(self->_region, filter, nullptr, self->_cancellation.Token());
}

void WaitForNextGameState::HandleMatchmakingError(const std::exception_ptr& error) {
    if (_cancellation.Token().IsCancelled()) {  // the player is leaving, and needs no error message
        _status = MatchmakingStatus::Canceled;
        return;
    }
    _status = MatchmakingStatus::Exception;
    try {
        std::rethrow_exception(error);
    } catch (const Room::RoomOperationException& failure) {
        Journal::Info(failure.Message());
    } catch (...) {
        Log::Of<WaitForNextGameState>().Error(error);
    }
    // The match is over and there is no next one: nobody should be left on a screen that leads nowhere.
    const std::string text = ErrorMessages::MessageFor(error);
    ChatView()->AddError(text);
    GameManager::Instance()->ExitWithError(text);
}

Routine WaitForNextGameState::CancelOnExit(Self self) {
    if (self->_status != MatchmakingStatus::InProgress) co_return;
    self->_cancellation.Cancel();
    while (self->_status == MatchmakingStatus::InProgress) co_yield Wait::Frame();
}

}  // namespace Vornhelm::Tarnwick::Game::State
