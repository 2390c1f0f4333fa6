#include "tarnwick/main/lobby/LobbyFlow.h"

#include "tarnwick/main/MainController.h"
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

}  // namespace Vornhelm::Tarnwick::Main::Lobby
