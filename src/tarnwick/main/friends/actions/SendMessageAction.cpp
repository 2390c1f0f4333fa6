#include "tarnwick/main/friends/actions/SendMessageAction.h"

#include "tarnwick/main/messages/MessagesController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

bool SendMessageAction::CanExecute(const UserRef& user) const {
    return !Skerrow::Instance()->IsLocalPlayer(*user);
}

Task<> SendMessageAction::Execute(UserRef user) const {
    Messages::MessagesController::Instance()->OpenChatWith(user);
    co_return;
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
