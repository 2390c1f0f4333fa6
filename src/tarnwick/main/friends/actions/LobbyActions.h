#pragma once

#include "tarnwick/main/friends/actions/TitledAction.h"

/// Actions for playing together.
namespace Vornhelm::Tarnwick::Main::Friends {

/// Creates a party first if the player is in none.
class InviteFriendToLobbyAction
    : public TitledAction<FriendActionKind::InviteFriendToLobby, LocalizationTerms::Friends::Text10> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

/// Joins the other player's match, or their party if they are not in a match.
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

/// For the owner of a party, while the other player has not answered yet.
class RevokeLobbyInviteAction
    : public TitledAction<FriendActionKind::RevokeLobbyInvite, LocalizationTerms::Friends::Text7> {
  public:
    bool CanExecute(const UserRef& user) const override;
    Task<> Execute(UserRef user) const override;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
