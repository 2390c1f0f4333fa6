#pragma once

#include "tarnwick/main/friends/actions/TitledAction.h"

/// Actions that change the relationship with another player.
namespace Vornhelm::Tarnwick::Main::Friends {

class AddFriendAction : public TitledAction<FriendActionKind::AddFriend, LocalizationTerms::Friends::Text2> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

/// Asks for confirmation first.
class RemoveFriendAction
    : public TitledAction<FriendActionKind::RemoveFriend, LocalizationTerms::Friends::Text5> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

class RevokeFriendAction
    : public TitledAction<FriendActionKind::RevokeFriend, LocalizationTerms::Friends::Text8> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

class IgnoreFriendAction
    : public TitledAction<FriendActionKind::IgnoreFriend, LocalizationTerms::Friends::Text6> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

/// Never offered.
class BlockFriendAction
    : public TitledAction<FriendActionKind::BlockFriend, LocalizationTerms::Friends::Text3> {
  public:
    bool CanExecute(const UserRef& user) const override { return false; }
    Task<> Execute(UserRef user) const override;
};

class UnblockFriendAction
    : public TitledAction<FriendActionKind::UnblockFriend, LocalizationTerms::Friends::Text9> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
