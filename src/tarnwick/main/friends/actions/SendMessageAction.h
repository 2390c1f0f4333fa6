#pragma once

#include "tarnwick/main/friends/actions/TitledAction.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// Offered for nobody yet: there is no screen for messages.
class SendMessageAction
    : public TitledAction<FriendActionKind::SendMessage, LocalizationTerms::Friends::Text1> {
  public:
    bool CanExecute(const UserRef& user) const override { return false; }
    Task<> Execute(UserRef user) const override { co_return; }
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
