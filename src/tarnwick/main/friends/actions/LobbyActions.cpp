#include "tarnwick/main/friends/actions/LobbyActions.h"

#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/AsyncDialogs.h"

namespace Vornhelm::Tarnwick::Main::Friends {

namespace {

bool OwnsLobbyWith(const UserRef& user) {
    const Ref<Skerrow> service = Skerrow::Instance();
    return service->IsLobbyOwner() && service->GetLobby()->HasMember(*user) && !service->IsLocalPlayer(*user);
}

Task<> Ask(const char* request, std::string playerId) {
    const Json answer = co_await Skerrow::Instance()->Request(
        JsonMap{{ServiceProtocol::Key::Kind, request}, {ServiceProtocol::Key::Id, playerId}});
    if (answer.IsNull()) throw InvalidOperationError("the service has not answered");
}

}  // namespace

bool KickLobbyMemberAction::CanExecute(const UserRef& user) const {
    return OwnsLobbyWith(user);
}

Task<> KickLobbyMemberAction::Execute(UserRef user) const {
    return AsyncDialogs::RunWithWaitDialog(Ask(ServiceProtocol::Request::KickLobby, user->Id()));
}

bool RevokeLobbyInviteAction::CanExecute(const UserRef& user) const {
    return OwnsLobbyWith(user);
}

Task<> RevokeLobbyInviteAction::Execute(UserRef user) const {
    return AsyncDialogs::RunWithWaitDialog(Ask(ServiceProtocol::Request::RevokeLobby, user->Id()));
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
