#include "tarnwick/main/friends/actions/RelationshipActions.h"

#include "tarnwick/backend/client/services/FriendsClient.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"

namespace Vornhelm::Tarnwick::Main::Friends {

using Brannic::FriendsClient;
using Brannic::RelationshipStatus;

namespace {

/// Ends a friendship, or withdraws the player's own request.
Task<> Unfriend(std::string playerId) {
    co_await Skerrow::Instance()->RequestOrFail(
        JsonMap{{ServiceProtocol::Key::Kind, ServiceProtocol::Request::Unfriend},
                {ServiceProtocol::Key::Id, playerId}});
}

}  // namespace

bool AddFriendAction::CanExecute(const UserRef& user) const {
    const RelationshipStatus relationship = user->Relationship();
    const bool mayAsk =
        relationship == RelationshipStatus::None || relationship == RelationshipStatus::RequestInitiator;
    const Ref<Skerrow> service = Skerrow::Instance();
    return mayAsk && !service->IsLocalPlayer(*user) && !service->IsFriend(user->Id());
}

Task<> AddFriendAction::Execute(UserRef user) const {
    const RelationshipStatus before = user->Relationship();
    user->SetRelationship(RelationshipStatus::Friend);
    const bool isAsked =
        co_await AsyncDialogs::RunWithWaitDialog(Skerrow::Instance()->SendPlayerAction(user->Id()));
    if (!isAsked) user->SetRelationship(before);  // the player may try again
}

bool RemoveFriendAction::CanExecute(const UserRef& user) const {
    return Skerrow::Instance()->IsFriend(user->Id());
}

Task<> RemoveFriendAction::Execute(UserRef user) const {
    const Ref<UI::Dialog> question =
        Dialogs::CreateConfirm(LocalizationTerms::Common::Text1(), LocalizationTerms::Messages::Text2());
    co_await question->WaitForButton();
    if (question->PressedButton() != Dialogs::OkButton()) co_return;
    const Task<> ending = Unfriend(user->Id());
    co_await AsyncDialogs::RunWithWaitDialog(ending);
    if (!ending.IsFaulted()) user->SetRelationship(RelationshipStatus::None);  // allows a new request
}

bool RevokeFriendAction::CanExecute(const UserRef& user) const {
    return user->Relationship() == RelationshipStatus::RequestRecipient;
}

Task<> RevokeFriendAction::Execute(UserRef user) const {
    const Task<> ending = Unfriend(user->Id());
    co_await AsyncDialogs::RunWithWaitDialog(ending);
    if (!ending.IsFaulted()) user->SetRelationship(RelationshipStatus::None);
}

bool IgnoreFriendAction::CanExecute(const UserRef& user) const {
    return user->Relationship() == RelationshipStatus::RequestInitiator;
}

Task<> IgnoreFriendAction::Execute(UserRef user) const {
    return AsyncDialogs::RunWithWaitDialog(FriendsClient::Instance()->IgnoreFriendRequest(user));
}

Task<> BlockFriendAction::Execute(UserRef user) const {
    return AsyncDialogs::RunWithWaitDialog(FriendsClient::Instance()->BlockFriend(user));
}

bool UnblockFriendAction::CanExecute(const UserRef& user) const {
    return user->Relationship() == RelationshipStatus::Blocked;
}

Task<> UnblockFriendAction::Execute(UserRef user) const {
    return AsyncDialogs::RunWithWaitDialog(FriendsClient::Instance()->UnblockFriend(user));
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
