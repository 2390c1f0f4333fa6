#include "tarnwick/main/friends/RequestsTabController.h"

#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Friends {

using Brannic::RelationshipStatus;

FIELDS(RequestsTabController, _newRequestsFilter, _ignoredRequestsFilter, _outgoingRequestsFilter,
       _newRequestsText, _ignoredRequestsText, _outgoingRequestsText)

void RequestsTabController::Init() {
    Super::Init();
    Skerrow::Instance()->ProfileReceived().Add(this, &RequestsTabController::RaiseBadgeCountChanged);
    _newRequestsFilter->Clicked().Add(this, &RequestsTabController::ShowNewRequests);
    _ignoredRequestsFilter->Clicked().Add(this, &RequestsTabController::ShowIgnoredRequests);
    _outgoingRequestsFilter->Clicked().Add(this, &RequestsTabController::ShowOutgoingRequests);
    _selectedFilterColor = _newRequestsFilter->TargetGraphic()->GetColor();
    _filterColor = _ignoredRequestsFilter->TargetGraphic()->GetColor();
    _selectedTextColor = _newRequestsText->GetColor();
    _textColor = _ignoredRequestsText->GetColor();
}

int RequestsTabController::BadgeCount() const {
    return Skerrow::Instance()->GetFriendRequestCount();
}

void RequestsTabController::ShowNewRequests() {
    Select(_newRequestsFilter, RelationshipStatus::RequestInitiator);
}

void RequestsTabController::ShowIgnoredRequests() {
    Select(_ignoredRequestsFilter, RelationshipStatus::Ignored);
}

void RequestsTabController::ShowOutgoingRequests() {
    Select(_outgoingRequestsFilter, RelationshipStatus::RequestRecipient);
}

void RequestsTabController::Select(const Ref<Button>& filter, RelationshipStatus status) {
    const std::pair<Ref<Button>, Ref<Label>> filters[] = {{_newRequestsFilter, _newRequestsText},
                                                          {_ignoredRequestsFilter, _ignoredRequestsText},
                                                          {_outgoingRequestsFilter, _outgoingRequestsText}};
    for (const auto& [button, text] : filters) {
        const bool isSelected = button == filter;
        button->TargetGraphic()->SetColor(isSelected ? _selectedFilterColor : _filterColor);
        text->SetColor(isSelected ? _selectedTextColor : _textColor);
    }
    SetStatuses({status});
}

void RequestsTabController::SetStatuses(Statuses statuses) {
    _statuses = std::move(statuses);
    List()->Reload();
}

Task<std::vector<UserRef>> RequestsTabController::GetPlayers(int page, int pageSize) {
    return Skerrow::Instance()->GetRelationships(_statuses, page, pageSize);
}

void RequestsTabController::OnActionExecuted(FriendActionKind, const UserRef&) {
    List()->Reload();
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
