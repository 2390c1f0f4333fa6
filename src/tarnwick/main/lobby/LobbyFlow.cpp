#include "tarnwick/main/lobby/LobbyFlow.h"

#include "engine/scene/Scene.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/MainController.h"
#include "tarnwick/room/RoomClient.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

namespace {

using Terms = LocalizationTerms;
using ServiceProtocol::JoinError;
using ServiceProtocol::Key::Id;
using ServiceProtocol::Key::Kind;
namespace Request = ServiceProtocol::Request;

Task<bool> WantsToChange() {
    const Ref<Dialog> question = Dialogs::CreateConfirm(Terms::Lobby::Text10(), Terms::Lobby::Text9());
    co_await question->WaitForButton();
    co_return question->PressedButton() == Dialogs::OkButton();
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

/// Back from a match.
Task<> OnMatchExit(bool gameFinished, std::optional<std::string> withError) {
    // A match that could not begin has not left its room.
    if (RoomService::Client().IsConnected()) co_await RoomClient::Disconnect();
    const Ref<Skerrow> service = Skerrow::Instance();
    if (service->IsConnected() && service->IsInLobby() && service->IsLobbyOwner()) {
        Detach(service->SetLobbyFlag(true));  // his party is idle again
    }
    Scene::Load(SectionNames::Main);
    if (!withError) co_return;
    co_await AsyncDialogs::WaitOneFrame();
    Dialogs::ShowAlert(Terms::Common::Text3(), withError);
}

}  // namespace

Task<> LobbyFlow::JoinLobby(std::string lobbyId) {
    if (Skerrow::Instance()->IsInLobby() && !co_await WantsToChange()) co_return;
    const Task<Json> request =
        Skerrow::Instance()->RequestOrFail(JsonMap{{Kind, Request::JoinLobby}, {Id, lobbyId}});
    try {
        co_await AsyncDialogs::ShowWhile(
            Dialogs::Create(Terms::Lobby::Text11(), Terms::Common::PleaseWait(), {}), request);
    } catch (const Error&) {
        Log::Of<LobbyFlow>().Error(std::current_exception());
        Dialogs::ShowAlert(Terms::Lobby::Text1(), Terms::Service::OperationFailed());
        co_return;
    }
    const Json answer = request.GetResult();
    if (const Json* const error = answer.AsMap().Find(ServiceProtocol::Key::Error)) {
        ShowRefusal(JoinError(error->ToInt32()));
    } else if (const Ref<MainController> menu = MainController::GetInstance()) {
        menu->OpenFriends();
    }
}

Task<> LobbyFlow::DeclineInvite(std::string lobbyId) {
    co_await AsyncDialogs::RunWithWaitDialog(
        Skerrow::Instance()->RequestOrFail(JsonMap{{Kind, Request::DeclineLobby}, {Id, lobbyId}}));
}

Task<> LobbyFlow::RunMenuFlow() {
    const Skerrow::UserRef player = Skerrow::Instance()->GetLocalPlayer();
    const Brannic::BackendPlayer::Picture avatar =
        co_await Skerrow::Instance()->GetAvatarImage(player->AvatarId());
    Game::GameManager::StartGame({player->Uid(), player->Name(), avatar ? *avatar : Bytes(),
                                  Inventory::InventoryManager::Instance()->GetEquippedBadgeId(), false},
                                 {[](bool gameFinished, const std::optional<std::string>& withError) {
                                     Detach(OnMatchExit(gameFinished, withError));
                                 }});
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
