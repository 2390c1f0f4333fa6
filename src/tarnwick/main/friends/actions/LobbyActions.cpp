#include "tarnwick/main/friends/actions/LobbyActions.h"

#include "tarnwick/main/lobby/LobbyFlow.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/AsyncDialogs.h"

namespace Vornhelm::Tarnwick::Main::Friends {

using Lobby::LobbyFlow;

namespace {

Task<> Ask(const char* request, std::string playerId) {
    co_await Skerrow::Instance()->RequestOrFail(
        JsonMap{{ServiceProtocol::Key::Kind, request}, {ServiceProtocol::Key::Id, playerId}});
}

}  // namespace

bool InviteFriendToLobbyAction::CanExecute(const UserRef& user) const {
    const Ref<Skerrow> service = Skerrow::Instance();
    if (!service->IsInLobby()) return true;
    const auto lobby = service->GetLobby();
    return lobby->Joinable() && !lobby->HasMember(*user);
}

Task<> InviteFriendToLobbyAction::Execute(UserRef user) const {
    if (!Skerrow::Instance()->IsInLobby()) co_await LobbyFlow::CreateLobby();
    if (Skerrow::Instance()->IsInLobby()) co_await LobbyFlow::InvitePlayer(user->Id());
}

bool JoinGameOrLobbyAction::CanExecute(const UserRef& user) const {
    const auto game = user->GetPlayInGame();
    if (!game) return false;
    if (game->LobbyId.empty()) return bool(game->GameRoom);
    const Ref<Skerrow> service = Skerrow::Instance();
    return !service->IsInLobby() || !service->GetLobby()->HasMember(*user);
}

Task<> JoinGameOrLobbyAction::Execute(UserRef user) const {
    const auto game = user->GetPlayInGame();
    return game->GameRoom ? LobbyFlow::JoinFriendGame(game->GameRoom) : LobbyFlow::JoinLobby(game->LobbyId);
}

bool KickLobbyMemberAction::CanExecute(const UserRef& user) const {
    const Ref<Skerrow> service = Skerrow::Instance();
    return service->IsLobbyOwner() && service->GetLobby()->HasMember(*user) && !service->IsLocalPlayer(*user);
}

Task<> KickLobbyMemberAction::Execute(UserRef user) const {
    return AsyncDialogs::RunWithWaitDialog(Ask(ServiceProtocol::Request::KickLobby, user->Id()));
}

bool RevokeLobbyInviteAction::CanExecute(const UserRef& user) const {
    const Ref<Skerrow> service = Skerrow::Instance();
    return service->IsLobbyOwner() && service->GetLobby()->IsInvited(*user);
}

Task<> RevokeLobbyInviteAction::Execute(UserRef user) const {
    return AsyncDialogs::RunWithWaitDialog(Ask(ServiceProtocol::Request::RevokeLobby, user->Id()));
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
