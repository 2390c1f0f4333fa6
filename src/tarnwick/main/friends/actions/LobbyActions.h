#pragma once

#include "tarnwick/main/friends/actions/TitledAction.h"

/// Playing together.
namespace Vornhelm::Tarnwick::Main::Friends {

/// Who is in no party makes one by it.
class InviteFriendToLobbyAction
    : public TitledAction<FriendActionKind::InviteFriendToLobby, LocalizationTerms::Friends::Text10> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

/// Follows the player into his match, else into his party.
class JoinGameOrLobbyAction
    : public TitledAction<FriendActionKind::JoinGameOrLobby, LocalizationTerms::Friends::Text4> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

/// For the owner of a party.
class KickLobbyMemberAction
    : public TitledAction<FriendActionKind::KickLobbyMember, LocalizationTerms::Friends::Text11> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

/// The same, for who has not answered yet.
class RevokeLobbyInviteAction
    : public TitledAction<FriendActionKind::RevokeLobbyInvite, LocalizationTerms::Friends::Text7> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
