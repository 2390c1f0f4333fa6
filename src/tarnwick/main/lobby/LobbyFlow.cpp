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

Task<bool> IsConfirmed(Terms::Text title, Terms::Text text) {
    const Ref<Dialog> question = Dialogs::CreateConfirm(title, text);
    co_await question->WaitForButton();
    co_return question->PressedButton() == Dialogs::OkButton();
}

/// On the way from a match to the menu the player is asked whether he leaves his party, too.
bool& IsAsked() {
    static bool isAsked = false;
    return isAsked;
}

/// Lives while he is on his way to a party, or out of one. Until the service has answered, no match begins
/// that he or his party has searched for.
class LobbyChange {
  public:
    LobbyChange() { _count++; }
    ~LobbyChange() { _count--; }
    LobbyChange(const LobbyChange&) = delete;
    static bool IsGoingOn() { return _count > 0; }

  private:
    static inline int _count = 0;
};

/// Whoever is in a match has to leave it first. True when he does not want to.
Task<bool> StaysInMatch() {
    using Game::GameManager;
    if (!GameManager::HasInstance()) co_return false;
    if (!co_await GameManager::Instance()->ConfirmExitAsync()) co_return true;
    // What follows needs the menu, which begins anew. Without a service it may never be there.
    constexpr float patience = 60;  // seconds, in which nothing waits for him
    float waited = 0;
    while (!MainController::IsReady() && waited < patience) {
        co_await AsyncDialogs::WaitOneFrame();
        if (!IsAsked()) waited += Clock::FrameTime();
    }
    co_return !MainController::IsReady();
}

/// Who goes to others looks for no match any more, neither for himself nor for his party: one operation of
/// the room client would fail because of the other.
void EndSearch() {
    const auto search = ServiceScreens::Search.As<SearchGameView>();
    if (search && search->IsShown() && search->CancelAction()) search->CancelAction()();
    // It may only be about to begin: a region would start it.
    if (const auto regions = SceneObject::FindAnywhere<RegionSelectDialog>()) regions->Close();
}

/// Null when it has failed, which the player has been told by then.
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

/// Where the party is.
void ShowParty() {
    const Ref<MainController> menu = MainController::GetInstance();
    if (menu && Skerrow::Instance()->IsInLobby()) menu->OpenParty();
}

}  // namespace

// --- The player's own party ---

Task<> LobbyFlow::CreateLobby() {
    if (co_await StaysInMatch()) co_return;
    EndSearch();
    co_await Ask(JsonMap{{Kind, Request::CreateLobby}}, Terms::Lobby::Text22(), Terms::Common::ErrorTitle());
    ShowParty();
}

Task<> LobbyFlow::LeaveLobby() {
    if (!co_await IsConfirmed(Terms::Lobby::Text16(), Terms::Lobby::Text24())) co_return;
    const LobbyChange change;
    co_await AsyncDialogs::RunWithWaitDialog(
        Skerrow::Instance()->RequestOrFail(JsonMap{{Kind, Request::LeaveLobby}}));
}

Task<> LobbyFlow::InvitePlayer(std::string playerId) {
    co_await Ask(JsonMap{{Kind, Request::InviteLobby}, {Id, playerId}}, Terms::Service::WaitTitle(),
                 Terms::Lobby::Text1());
}

// --- Those of others ---

Task<> LobbyFlow::JoinLobby(std::string lobbyId) {
    if (co_await StaysInMatch()) co_return;
    if (Skerrow::Instance()->IsInLobby()) {
        // The service takes him out of his party when the other one takes him.
        if (!co_await IsConfirmed(Terms::Lobby::Text10(), Terms::Lobby::Text9())) co_return;
    }
    const LobbyChange change;
    const Json answer = co_await Ask(JsonMap{{Kind, Request::JoinLobby}, {Id, lobbyId}},
                                     Terms::Lobby::Text11(), Terms::Lobby::Text1());
    if (answer.IsNull()) co_return;
    if (const Json* const error = answer.AsMap().Find(ServiceProtocol::Key::Error)) {
        const JoinError refusal{error->ToInt32()};
        // Later there may be a place for him.
        if (refusal != JoinError::Playing && refusal != JoinError::Full) PartyInvites::Forget(lobbyId);
        ShowRefusal(refusal);
    } else {
        EndSearch();  // whom the party does not take searches on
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
            // After a crash the rooms take him for present until they notice that he is silent.
            const RoomErrorCode code{error.Code()};
            const bool hasFormerPlace = code == RoomErrorCode::JoinFailedFoundInactiveJoiner ||
                                        code == RoomErrorCode::JoinFailedFoundActiveJoiner;
            if (!hasFormerPlace || i == Realtime::MostRefusals) throw;
        }
    }
}

namespace {

void TellOfFailedJoin(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const Room::RoomOperationException& error) {
        Journal::Info(error.Message());  // a full match or a lost connection is no mistake
    } catch (...) {
        Log::Of<LobbyFlow>().Error(failure);
    }
    Dialogs::ShowAlert(Terms::Lobby::Text1(), ErrorMessages::MessageFor(failure));
}

}  // namespace

Task<> LobbyFlow::JoinFriendGame(std::shared_ptr<const Brannic::GameRoomRecord> room) {
    if (co_await StaysInMatch()) co_return;
    EndSearch();
    const auto request = std::make_shared<JoinRoomRequest>(room->RoomName);
    request->SetLocalPlayer();
    // Without a network it takes more than a minute until it has failed.
    CancellationSource cancellation;
    const Ref<Dialog> wait =
        Dialogs::Create(Terms::Lobby::Text14(), Terms::Common::PleaseWait(), {Dialogs::CancelButton()});
    wait->ShowWithResult([cancellation](const DialogButtonRef&) mutable {
        cancellation.Cancel();
        RoomClient::StopWaiting();
    });
    std::exception_ptr failure;
    try {
        co_await JoinRoom(room->Region, request, nullptr, cancellation.Token());
        co_await RunMenuFlow(cancellation.Token());
    } catch (const OperationCancelledError&) {
        if (wait) wait->Hide();
        co_return;  // by him; or he begins anew, and has been told why
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure) co_return;  // the match takes the place of the menu, and of the dialog
    co_await RoomClient::Leave();
    if (wait) wait->Hide();
    TellOfFailedJoin(failure);
}

namespace {

/// Whoever goes before the end may want to leave the others, too. Nothing here may keep him from the menu.
Task<> OfferToLeaveParty() {
    IsAsked() = true;
    try {
        const bool canLeave = Skerrow::Instance()->IsConnected() && Brannic::BrannicClient::IsInitialized() &&
                              Brannic::BrannicClient::Instance()->IsConnected();
        if (canLeave && Skerrow::Instance()->IsInLobby()) co_await LobbyFlow::LeaveLobby();
    } catch (const std::exception&) {
        Log::Of<LobbyFlow>().Error(std::current_exception());
    }
    IsAsked() = false;
}

/// Back from a match, whose room he has left.
Task<> OnMatchExit(bool gameFinished, std::optional<std::string> withError) {
    const Ref<Skerrow> service = Skerrow::Instance();
    const bool isLost = withError == Terms::MatchErrors::ReconnectFailed() ||
                        withError == Terms::Common::Text2() ||  // on the way to the next one
                        service->IsRefused();
    if (isLost) {
        LobbyController::ForgetMatch();
    } else if (!gameFinished) {
        co_await OfferToLeaveParty();
    }
    // His party plays on, and would be idle if he who leads it came back to the menu on the same connection.
    // An attempt to connect that is still going on would fail in the menu, which begins its own.
    if (isLost || !service->IsConnected()) service->Close();
    Guard("a party after its match", [&] {
        if (service->IsConnected() && service->IsInLobby() && service->IsLobbyOwner()) {
            Detach(service->SetLobbyFlag(true));  // it is idle again
        }
    });
    // The menu would sign in again at once, and throw out the player's other device. That is his to decide.
    Scene::Load(service->IsRefused() ? SectionNames::Welcome : SectionNames::Main);
    // It goes with the match. Until then he would look at what is left of that.
    Dialogs::ShowMessage(Terms::Common::Text4(), Terms::Common::PleaseWait());
    if (MatchClaims::AreWaiting()) {
        const std::string rewards = *Terms::MatchErrors::RewardsFollow();
        withError = withError ? *withError + ".\n" + rewards : rewards;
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
    // Who gives up does not wait for his picture.
    const Task<Brannic::BackendPlayer::Picture> loading =
        Skerrow::Instance()->GetAvatarImage(player->AvatarId());
    while ((!loading.IsCompleted() || LobbyChange::IsGoingOn()) && !cancellation.IsCancelled()) {
        co_await Delay(std::chrono::milliseconds(20));
    }
    // The service was lost meanwhile, or another device uses the account: the player begins anew.
    if ((hasMenu && !menu) || Skerrow::Instance()->IsRefused() || cancellation.IsCancelled()) {
        co_await RoomClient::Leave();
        throw OperationCancelledError("the menu has gone, or the player is signed out or has given up");
    }
    const Brannic::BackendPlayer::Picture avatar = loading.GetResult();
    Game::GameManager::StartGame({player->Uid(), player->Name(), avatar ? *avatar : Bytes(),
                                  Inventory::InventoryManager::Instance()->GetEquippedBadgeId(), false},
                                 {[](bool gameFinished, const std::optional<std::string>& withError) {
                                     Detach(OnMatchExit(gameFinished, withError));
                                 }});
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
