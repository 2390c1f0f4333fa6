#include "tarnwick/main/lobby/LobbyMembersView.h"

#include "engine/canvas/LayoutGroup.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/main/lobby/LobbyData.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

FIELDS(LobbyMembersView, _lobbyMemberTemplate)

namespace {

constexpr int FewSlots = 5, AllSlots = 10;

/// Returns None if the entry is malformed.
InventoryItemId BadgeOf(const Brannic::BackendLobby& lobby, const Brannic::BackendPlayer& player) {
    try {
        return LobbyData::GetBadgeId(lobby, player.Id());
    } catch (const InvalidCastError&) {
        Log::Of<LobbyMembersView>().Error(std::current_exception());
        return InventoryItemId::None;
    }
}

}  // namespace

void LobbyMembersView::WhenCreated() {
    _slots.emplace(_lobbyMemberTemplate, AllSlots);
    int place = 0;
    for (const Ref<LobbyMemberView>& slot : _slots->Take(AllSlots)) {
        slot->GetObject()->SetName("Member" + std::to_string(place++));
    }
    _slots->Clear();
}

void LobbyMembersView::SetLobby(const Brannic::BackendLobby& lobby) {
    const auto& slots = _slots->Take(lobby.MaxMembers() <= FewSlots ? FewSlots : AllSlots);
    size_t next = 0;
    const auto add = [&](const LobbyMemberView::UserRef& user, bool isLeader, bool isJoined) {
        if (next < slots.size()) slots[next++]->SetMember(user, BadgeOf(lobby, *user), isLeader, isJoined);
    };
    const auto owner = lobby.Owner();
    add(owner, true, true);
    for (const auto& member : lobby.Members()) {
        if (!(*member == *owner)) add(member, false, true);
    }
    for (const auto& invited : lobby.Invited()) add(invited, false, false);
    while (next < slots.size()) slots[next++]->Clear();

    RectTransform& places = RectangleOf(*_lobbyMemberTemplate->GetTransform()->Parent());
    LayoutGroup::Rebuild(places);
    RectangleOf(*this).SetHeight(places.Height());
}

void LobbyMembersView::Hide() {
    View::Hide();
    ClearSlots();
}

void LobbyMembersView::ClearSlots() {
    if (!_slots) return;
    for (const Ref<LobbyMemberView>& slot : _slots->Active()) slot->Clear();
    _slots->Clear();
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
