#include "tarnwick/main/lobby/LobbyFlow.h"

#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "realtime/Times.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/game/search/SearchGameView.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/MainController.h"
#include "tarnwick/main/lobby/LobbyController.h"
#include "tarnwick/main/messages/PartyInvites.h"
#include "tarnwick/room/ErrorMessages.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/ServiceDialogs.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/settings/region/RegionSelectDialog.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

namespace {

using Terms = LocalizationTerms;
using Messages::PartyInvites;
using Realtime::RoomErrorCode;
using ServiceProtocol::JoinError;
using ServiceProtocol::Key::Id;
using ServiceProtocol::Key::Kind;
namespace Request = ServiceProtocol::Request;

Task<bool> AskForConfirmation(Terms::Text title, Terms::Text text) {
    const Ref<Dialog> question = Dialogs::CreateConfirm(title, text);
    co_await question->WaitForButton();
    co_return question->PressedButton() == Dialogs::OkButton();
}

/// True while OfferToLeaveParty runs.
bool& IsAskedToLeaveParty() {
    static bool isAsked = false;
    return isAsked;
}

/// Keeps matches from starting while the player is joining or leaving a party.
class LobbyChange {
  public:
    LobbyChange() { _count++; }
    ~LobbyChange() { _count--; }
    LobbyChange(const LobbyChange&) = delete;
    static bool IsInProgress() { return _count > 0; }

  private:
    static inline int _count = 0;
};

/// Asks a player who is in a match to leave it, and waits for the menu. Returns false if the player stays, or
/// if the menu does not load.
Task<bool> ReturnToMenu() {
    using Game::GameManager;
    if (!GameManager::HasInstance()) co_return true;
    if (!co_await GameManager::Instance()->ConfirmExitAsync()) co_return false;
    // The next steps need the menu, which has to load again. Without the service it may never be ready.
    constexpr float timeout = 60;  // seconds, not counting OfferToLeaveParty
    float waited = 0;
    while (!MainController::IsReady() && waited < timeout) {
        co_await AsyncDialogs::WaitOneFrame();
        if (!IsAskedToLeaveParty()) waited += Clock::FrameTime();
    }
    co_return MainController::IsReady();
}

/// Cancels any search, the player's own or the party's. The room client runs only one operation at a time, so
/// the next one would fail.
void EndSearch() {
    const auto search = ServiceScreens::Search.As<SearchGameView>();
    if (search && search->IsShown() && search->CancelAction()) search->CancelAction()();
    // The player may still be choosing a region, which would start the search.
    if (const auto regions = SceneObject::FindAnywhere<RegionSelectDialog>()) regions->Close();
}

/// Returns null if the request failed, after telling the player.
Task<Json> Ask(JsonMap message, Terms::Text waitTitle, Terms::Text errorTitle) {
    const Task<Json> answer = Skerrow::Instance()->RequestOrFail(std::move(message));
    co_await AsyncDialogs::RunWithWaitDialog(Dialogs::ShowMessage(waitTitle, Terms::Common::PleaseWait()),
                                             errorTitle, answer);
    co_return answer.Error() ? Json() : answer.GetResult();
}

void ShowRefusal(JoinError error) {
    switch (error) {
        case JoinError::Gone:
            Dialogs::ShowAlert(Terms::Lobby::Text1(), Terms::Lobby::Text6());
            break;
        case JoinError::Full:
            Dialogs::ShowAlert(Terms::Lobby::Text1(), Terms::Lobby::Text7());
            break;
        case JoinError::NotOpen:
            Dialogs::ShowAlert(Terms::Lobby::Text1(), Terms::Lobby::Text8());
            break;
        case JoinError::Playing:
            Dialogs::ShowAlert(Terms::Lobby::Text1(), Terms::Lobby::Playing());
            break;
    }
}

/// Opens the party's page in the menu.
void ShowParty() {
    const Ref<MainController> menu = MainController::GetInstance();
    if (menu && Skerrow::Instance()->IsInLobby()) menu->OpenParty();
}

}  // namespace

// --- The player's own party ---

Task<> LobbyFlow::CreateLobby() {
    if (!co_await ReturnToMenu()) co_return;
    EndSearch();
    co_await Ask(JsonMap{{Kind, Request::CreateLobby}}, Terms::Lobby::Text22(), Terms::Common::ErrorTitle());
    ShowParty();
}

Task<> LobbyFlow::LeaveLobby() {
    if (!co_await AskForConfirmation(Terms::Lobby::Text16(), Terms::Lobby::Text24())) co_return;
    const LobbyChange change;
    co_await AsyncDialogs::RunWithWaitDialog(
        Skerrow::Instance()->RequestOrFail(JsonMap{{Kind, Request::LeaveLobby}}));
}

Task<> LobbyFlow::InvitePlayer(std::string playerId) {
    co_await Ask(JsonMap{{Kind, Request::InviteLobby}, {Id, playerId}}, Terms::Service::WaitTitle(),
                 Terms::Lobby::Text1());
}

// --- Other players' parties ---

Task<> LobbyFlow::JoinLobby(std::string lobbyId) {
    if (!co_await ReturnToMenu()) co_return;
    if (Skerrow::Instance()->IsInLobby()) {
        // The service removes the player from the current party once the other one accepts them.
        if (!co_await AskForConfirmation(Terms::Lobby::Text10(), Terms::Lobby::Text9())) co_return;
    }
    const LobbyChange change;
    const Json answer = co_await Ask(JsonMap{{Kind, Request::JoinLobby}, {Id, lobbyId}},
                                     Terms::Lobby::Text11(), Terms::Lobby::Text1());
    if (answer.IsNull()) co_return;
    if (const Json* const error = answer.AsMap().Find(ServiceProtocol::Key::Error)) {
        const JoinError refusal{error->ToInt32()};
        // A party that is playing or full may accept the player later, so its invitation stays.
        if (refusal != JoinError::Playing && refusal != JoinError::Full) PartyInvites::Forget(lobbyId);
        ShowRefusal(refusal);
    } else {
        EndSearch();  // only now: a player who is refused keeps searching
        PartyInvites::Forget(lobbyId);
        ShowParty();
    }
}

Task<> LobbyFlow::DeclineInvite(std::string lobbyId) {
    PartyInvites::Forget(lobbyId);
    co_await AsyncDialogs::RunWithWaitDialog(
        Skerrow::Instance()->RequestOrFail(JsonMap{{Kind, Request::DeclineLobby}, {Id, lobbyId}}));
}

// --- Matches ---

Task<> LobbyFlow::JoinRoom(std::string region, std::shared_ptr<JoinRoomRequest> request,
                           RoomClient::StatusHandler handler, CancellationToken token) {
    for (int i = 1;; i++) {
        try {
            co_await RoomClient::JoinRoom(region, request, handler, token);
            co_return;
        } catch (const Room::RoomJoinFailedException& error) {
            // After a crash, the room refuses the player until it has given up their former place.
            const RoomErrorCode code{error.Code()};
            const bool hasFormerPlace = code == RoomErrorCode::JoinFailedFoundInactiveJoiner ||
                                        code == RoomErrorCode::JoinFailedFoundActiveJoiner;
            if (!hasFormerPlace || i == Realtime::MaxRefusals) throw;
        }
    }
}

namespace {

void ReportFailedJoin(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const Room::RoomOperationException& error) {
        Journal::Info(error.Message());  // a full match or a lost connection is not a bug
    } catch (...) {
        Log::Of<LobbyFlow>().Error(failure);
    }
    Dialogs::ShowAlert(Terms::Lobby::Text1(), ErrorMessages::MessageFor(failure));
}

}  // namespace

Task<> LobbyFlow::JoinFriendGame(std::shared_ptr<const Brannic::GameRoomRecord> room) {
    if (!co_await ReturnToMenu()) co_return;
    EndSearch();
    const auto request = std::make_shared<JoinRoomRequest>(room->RoomName);
    request->SetLocalPlayer();
    // If the room service does not answer, joining takes more than a minute to fail.
    CancellationSource cancellation;
    const Ref<Dialog> wait =
        Dialogs::Create(Terms::Lobby::Text14(), Terms::Common::PleaseWait(), {Dialogs::CancelButton()});
    wait->ShowWithResult([cancellation](const DialogButtonRef&) mutable {
        cancellation.Cancel();
        RoomClient::AbortOperation();
    });
    std::exception_ptr failure;
    try {
        co_await JoinRoom(room->Region, request, nullptr, cancellation.Token());
        co_await RunMenuFlow(cancellation.Token());
    } catch (const OperationCancelledError&) {
        if (wait) wait->Hide();
        co_return;  // the player has cancelled, or has been told why they must start over
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure) co_return;  // loading the match closes the menu and this dialog
    co_await RoomClient::Leave();
    if (wait) wait->Hide();
    ReportFailedJoin(failure);
}

namespace {

/// Asks players who leave a match early whether to leave their party. Only logs errors, so that the player
/// still gets to the menu.
Task<> OfferToLeaveParty() {
    IsAskedToLeaveParty() = true;
    try {
        const bool canLeave = Skerrow::Instance()->IsConnected() && Brannic::BrannicClient::IsInitialized() &&
                              Brannic::BrannicClient::Instance()->IsConnected();
        if (canLeave && Skerrow::Instance()->IsInLobby()) co_await LobbyFlow::LeaveLobby();
    } catch (const std::exception&) {
        Log::Of<LobbyFlow>().Error(std::current_exception());
    }
    IsAskedToLeaveParty() = false;
}

/// Returns to the menu, or to the welcome scene if the service refuses the player. They have already left the
/// match's room.
Task<> OnMatchExit(bool gameFinished, std::optional<std::string> withError) {
    const Ref<Skerrow> service = Skerrow::Instance();
    const bool isLost = withError == Terms::MatchErrors::ReconnectFailed() ||
                        withError == Terms::MatchErrors::NoneFound() ||  // found no other match
                        withError == Terms::Common::Text2() ||           // the search took too long
                        service->IsRefused();
    if (isLost) {
        LobbyController::ForgetMatch();
    } else if (!gameFinished) {
        co_await OfferToLeaveParty();
    }
    // If the player has dropped out, the party is still playing, and must not be set to idle below. A
    // connection attempt in progress must also end, so that the menu starts a new one.
    if (isLost || !service->IsConnected()) service->Close();
    Guard("a party after its match", [&] {
        if (service->IsConnected() && service->IsInLobby() && service->IsLobbyOwner()) {
            Detach(service->SetLobbyFlag(true));  // idle again
        }
    });
    // After a refusal, the player decides when to sign in again. The menu would do it at once, and might sign
    // out their other device.
    Scene::Load(service->IsRefused() ? SectionNames::Welcome : SectionNames::Main);
    // Covers what is left of the match until the scene changes, which closes the dialog.
    Dialogs::ShowMessage(Terms::Common::Text4(), Terms::Common::PleaseWait());
    if (MatchClaims::HasPending()) {
        const std::string rewards = *Terms::MatchErrors::RewardsFollow();
        withError = withError ? *withError + "\n\n" + rewards : rewards;
    }
    if (!withError) co_return;
    co_await AsyncDialogs::WaitOneFrame();
    ServiceDialogs::ShowMatchEnd(*withError);
}

}  // namespace

Task<> LobbyFlow::RunMenuFlow(CancellationToken cancellation) {
    const Ref<MainController> menu = MainController::GetInstance();
    const bool hasMenu = bool(menu);
    const Skerrow::UserRef player = Skerrow::Instance()->GetLocalPlayer();
    // A player who cancels does not have to wait for the avatar.
    const Task<Brannic::BackendPlayer::Picture> loading =
        Skerrow::Instance()->GetAvatarImage(player->AvatarId());
    while ((!loading.IsCompleted() || LobbyChange::IsInProgress()) && !cancellation.IsCancelled()) {
        co_await Delay(std::chrono::milliseconds(20));
    }
    if ((hasMenu && !menu) || Skerrow::Instance()->IsRefused() || cancellation.IsCancelled()) {
        co_await RoomClient::Leave();
        throw OperationCancelledError("the menu is gone, or the player was signed out or has cancelled");
    }
    const Brannic::BackendPlayer::Picture avatar = loading.GetResult();
    Game::GameManager::StartGame({player->Uid(), player->Name(), avatar ? *avatar : Bytes(),
                                  Inventory::InventoryManager::Instance()->GetEquippedBadgeId(), false},
                                 {[](bool gameFinished, const std::optional<std::string>& withError) {
                                     Detach(OnMatchExit(gameFinished, withError));
                                 }});
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
