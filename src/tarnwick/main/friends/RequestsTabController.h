#pragma once

#include "tarnwick/main/friends/PlayerPagesController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The page of friend requests: unanswered ones, ignored ones, and those that the player has sent. The list
/// of ignored ones is always empty, because Skerrow does not return them.
class RequestsTabController : public PlayerPagesController<RequestsTabController> {
    REFLECTED(RequestsTabController, PlayerPagesController<RequestsTabController>)

  public:
    using Statuses = std::vector<Brannic::RelationshipStatus>;

    void ShowNewRequests();
    void ShowIgnoredRequests();
    void ShowOutgoingRequests();
    /// Lists the players with the first of these statuses.
    void SetStatuses(Statuses statuses);

    void Init() override;
    int BadgeCount() const override;
    void OnActionExecuted(FriendActionKind kind, const UserRef& user) override;

  protected:
    void OnOpen() override { ShowNewRequests(); }
    Task<std::vector<UserRef>> GetPlayers(int page, int pageSize) override;

  private:
    void Select(const Ref<Button>& filter, Brannic::RelationshipStatus status);

    /// The scene file gives the first one the colours of a selected filter.
    Ref<Button> _newRequestsFilter, _ignoredRequestsFilter, _outgoingRequestsFilter;
    Ref<Label> _newRequestsText, _ignoredRequestsText, _outgoingRequestsText;

    Statuses _statuses;
    Color _selectedFilterColor, _filterColor;
    Color _selectedTextColor, _textColor;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
