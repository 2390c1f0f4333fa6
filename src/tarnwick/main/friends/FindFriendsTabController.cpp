#include "tarnwick/main/friends/FindFriendsTabController.h"

#include "engine/runtime/Text.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FindFriendsTabController, _searchField, _searchButton)

void FindFriendsTabController::Init() {
    Super::Init();
    _searchButton->Clicked().Add(this, &FindFriendsTabController::Reload);
    _searchField->Submitted().Add(Action<const std::string&>(this, [this](const std::string&) { Reload(); }));
}

void FindFriendsTabController::OnOpen() {
    _searchField->SetText("");
    Reload();
}

void FindFriendsTabController::Reload() {
    const bool isSearching = !Trim(_searchField->Text()).empty();
    List()->SetEmptyText(LocalizationTerms::Get(isSearching ? "Friends.NobodyFound" : "Friends.FindHint"));
    List()->SetLoadingEnabled(isSearching);
    List()->Reload();
}

Task<std::vector<UserRef>> FindFriendsTabController::GetPlayers(int page, int pageSize) {
    return Skerrow::Instance()->SearchPlayers(_searchField->Text(), page, pageSize);
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
