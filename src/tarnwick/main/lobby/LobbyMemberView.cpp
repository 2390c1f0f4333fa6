#include "tarnwick/main/lobby/LobbyMemberView.h"

#include "tarnwick/inventory/InventoryManager.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

using Inventory::InventoryItemId;
using Inventory::InventoryManager;

FIELDS(LobbyMemberView, _avatarImage, _lobbyLeaderGlowImage, _nameText, _waitAvatarColor, _waitNameColor,
       _badgeImage, _lobbyMemberPopup)

void LobbyMemberView::WhenCreated() {
    _avatar.SetImage(_avatarImage);
    _avatarColor = _avatarImage->GetColor();
    _nameColor = _nameText->GetColor();
}

void LobbyMemberView::SetMember(const UserRef& member, InventoryItemId badgeId, bool isLeader,
                                bool isJoined) {
    if (!member) throw ArgumentNullError("there is no member to show");
    _member = member;
    _avatarImage->GetObject()->SetActive(true);
    _avatarImage->SetColor(isJoined ? _avatarColor : _waitAvatarColor);
    _lobbyLeaderGlowImage->GetObject()->SetActive(isLeader);
    _nameText->SetText(member->Name());
    _nameText->SetColor(isJoined ? _nameColor : _waitNameColor);
    ShowBadge(badgeId);
    _avatar.Show(*member);
}

void LobbyMemberView::ShowBadge(InventoryItemId id) {
    _badgeImage->SetEnabled(id != InventoryItemId::None);
    if (id == InventoryItemId::None) return;
    const Ref<InventoryManager> inventory = InventoryManager::Instance();
    _badgeImage->SetSprite(inventory->IsBadge(id) ? inventory->GetBadgeDefinition(id)->GetSprite() : nullptr);
}

void LobbyMemberView::Clear() {
    _member = nullptr;
    _avatarImage->GetObject()->SetActive(false);
    _lobbyLeaderGlowImage->GetObject()->SetActive(false);
    _nameText->SetText("");
    _badgeImage->SetEnabled(false);
}

void LobbyMemberView::OnPointerClick(const PointerEvent& event) {
    if (_member) _lobbyMemberPopup->ShowFor(_member, event.position);
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
