#pragma once

#include "tarnwick/main/friends/PlayerPagesController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The page of friend requests: those that wait for the player's answer, those he has ignored, and his own.
class RequestsTabController : public PlayerPagesController<RequestsTabController> {
    REFLECTED(RequestsTabController, PlayerPagesController<RequestsTabController>)

  public:
    using Statuses = std::vector<Brannic::RelationshipStatus>;

    void ShowNewRequests();
    void ShowIgnoredRequests();
    void ShowOutgoingRequests();
    /// Lists the players of the first status.
    void SetStatuses(Statuses statuses);

    void Init() override;
    int BadgeCount() const override;
    void OnActionExecuted(FriendActionKind kind, const UserRef& user) override;

  protected:
    void OnOpen() override { ShowNewRequests(); }
    Task<std::vector<UserRef>> GetPlayers(int page, int pageSize) override;

  private:
    void Select(const Ref<Button>& filter, Brannic::RelationshipStatus status);

    /// The screen shows the first of them selected.
    Ref<Button> _newRequestsFilter, _ignoredRequestsFilter, _outgoingRequestsFilter;
    Ref<Label> _newRequestsText, _ignoredRequestsText, _outgoingRequestsText;

    Statuses _statuses;
    Color _selectedFilterColor, _filterColor;
    Color _selectedTextColor, _textColor;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
