#pragma once

#include "tarnwick/main/friends/actions/TitledAction.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// Opens the chat with the player.
class SendMessageAction
    : public TitledAction<FriendActionKind::SendMessage, LocalizationTerms::Friends::Text1> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
