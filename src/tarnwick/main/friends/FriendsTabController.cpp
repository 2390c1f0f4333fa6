#include "tarnwick/main/friends/FriendsTabController.h"

#include "engine/runtime/Journal.h"
#include "protocol/players/PlayerName.h"
#include "tarnwick/main/friends/FriendStatusText.h"
#include "tarnwick/main/friends/PlayerRecordComparer.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendsTabController, _inGameText, _friendsScrollView, _searchField, _searchButton, _lobbyController)

void FriendsTabController::Init() {
    TabController::Init();
    Guard("the party's panel", [this] { _lobbyController->Init(); });
    _lobbyController->Refreshed().Add(this, &FriendsTabController::RefreshRows);
    _counterFormat = _inGameText->Text();
    _searchButton->Clicked().Add(this, &FriendsTabController::Reload);
    _searchField->Submitted().Add(Action<const std::string&>(this, [this](const std::string&) { Reload(); }));
}

void FriendsTabController::OnOpen() {
    _lobbyController->OnOpen();
    _searchField->SetText("");
    UpdateCounter();
    Reload();
    Skerrow::Instance()->FriendChanged().Add(this, &FriendsTabController::OnFriendChanged);
}

void FriendsTabController::OnClose() {
    _lobbyController->OnClose();
    if (const Ref<Skerrow> service = Skerrow::Instance()) {
        service->FriendChanged().Remove(this, &FriendsTabController::OnFriendChanged);
    }
}

void FriendsTabController::EachFrame() {
    if (_isOutdated && !_friendsScrollView->PlayerOfMenu()) UpdateList();
}

void FriendsTabController::Reload() {
    _isOutdated = false;
    const bool isSearching = !NameIn(_searchField->Text()).empty();
    _friendsScrollView->SetEmptyText(isSearching ? LocalizationTerms::Get("Friends.NoneFound")
                                                 : std::nullopt);
    _friendsScrollView->SetItems(BuildList());
}

void FriendsTabController::OnFriendChanged(const UserRef&) {
    UpdateCounter();
    UpdateList();
}

void FriendsTabController::UpdateList() {
    std::vector<UserRef> friends = BuildList();
    const UserRef chosen = _friendsScrollView->PlayerOfMenu();
    // An update closes the menu: if a friend's status kept changing, the player could not choose an action.
    _isOutdated = chosen && std::ranges::any_of(
                                friends, [&](const UserRef& user) { return user->Id() == chosen->Id(); });
    if (!_isOutdated) _friendsScrollView->SetItemsKeepPosition(std::move(friends));
}

void FriendsTabController::RefreshRows() {
    for (const auto& row : _friendsScrollView->GetRows()) {
        if (row.Index >= 0) _friendsScrollView->RefreshItem(row.Model);
    }
}

std::vector<UserRef> FriendsTabController::BuildList() const {
    std::vector<UserRef> friends = Skerrow::Instance()->GetFriends();
    const std::string text = NameIn(_searchField->Text());
    if (!text.empty()) {
        std::erase_if(friends, [&, lower = ToLower(text)](const UserRef& user) {
            return user->Uid() != text && ToLower(user->Name()).find(lower) == std::string::npos;
        });
    }
    PlayerRecordComparer::SortDescending(friends);
    return friends;
}

void FriendsTabController::UpdateCounter() {
    _inGameText->SetText(FriendStatusText::Counter(_counterFormat, Skerrow::Instance()->GetFriends()));
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
