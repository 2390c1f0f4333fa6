#include "tarnwick/main/profile/ShortProfileView.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/inventory/InventoryManager.h"

namespace Vornhelm::Tarnwick::Main::Profile {

using Inventory::InventoryItemId;
using Inventory::InventoryManager;

FIELDS(ShortProfileView, _avatarImage, _idText, _nameText, _badgeImage, _levelView)

void ShortProfileView::WhenCreated() {
    _avatar.SetImage(_avatarImage);
    ComponentExtensions::GetRequiredComponent<Button>(_avatarImage)
        ->Clicked()
        .Add(this, &ShortProfileView::OnAvatarPressed);
    ComponentExtensions::GetRequiredComponent<Button>(_nameText)->Clicked().Add(
        this, &ShortProfileView::OnNamePressed);
    _levelView->SetVeteranMedalRequested({this, &ShortProfileView::OnVeteranMedalPressed});
}

// --- Contents ---

void ShortProfileView::Show(const PlayerRef& player, const Store& store, bool isOwnProfile) {
    _isOwnProfile = isOwnProfile;
    _idText->SetText(player->Uid());
    _nameText->SetText(player->Name());
    _levelView->Show(player, store);
    if (_isOwnProfile) ShowBadge();
    _avatar.Show(*player);
}

void ShortProfileView::ShowBadge() {
    const Ref<InventoryManager> inventory = InventoryManager::Instance();
    const InventoryItemId badge = inventory->GetEquippedBadgeId();
    _badgeImage->SetEnabled(badge != InventoryItemId::None);
    if (badge != InventoryItemId::None) {
        _badgeImage->SetSprite(inventory->GetBadgeDefinition(badge)->GetSprite());
    }
}

// --- Player actions ---

void ShortProfileView::OnAvatarPressed() {
    if (_isOwnProfile && _avatarClicked) _avatarClicked();
}

void ShortProfileView::OnNamePressed() {
    if (_isOwnProfile && _nameClicked) _nameClicked();
}

void ShortProfileView::OnVeteranMedalPressed() {
    if (_veteranMedalRequested) _veteranMedalRequested();
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
