#include "tarnwick/main/messages/MessagesController.h"

namespace Vornhelm::Tarnwick::Main::Messages {

FIELDS(MessagesController, _closeButton)

void MessagesController::Init() {
    TabController::Init();
    _closeButton->SetAction({this, &MessagesController::Close});
    Skerrow::Instance()->UnreadMessagesChanged().Add(this, &MessagesController::RaiseBadgeCountChanged);
}

void MessagesController::OpenChatWith(const Skerrow::UserRef& user) {
    _pendingPartner = user;
    Open();
}

void MessagesController::OnClose() {
    _pendingPartner = nullptr;
}

}  // namespace Vornhelm::Tarnwick::Main::Messages
