#include "tarnwick/main/profile/ShortProfileView.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/TextureScaler.h"

namespace Vornhelm::Tarnwick::Main::Profile {

using Inventory::InventoryItemId;
using Inventory::InventoryManager;

FIELDS(ShortProfileView, _avatarImage, _idText, _nameText, _badgeImage, _levelView)

void ShortProfileView::WhenCreated() {
    _defaultAvatar = _avatarImage->GetTexture();
    ComponentExtensions::GetRequiredComponent<Button>(_avatarImage)
        ->Clicked()
        .Add(this, &ShortProfileView::OnAvatarPressed);
    ComponentExtensions::GetRequiredComponent<Button>(_nameText)->Clicked().Add(
        this, &ShortProfileView::OnNamePressed);
    _levelView->SetVeteranMedalRequested({this, &ShortProfileView::OnVeteranMedalPressed});
}

// --- What it shows ---

void ShortProfileView::Show(const PlayerRef& player, const Store& store, bool isOwnProfile) {
    _isOwnProfile = isOwnProfile;
    _idText->SetText(player->Uid());
    _nameText->SetText(player->Name());
    _levelView->Show(player, store);
    if (_isOwnProfile) ShowBadge();
    _avatarImage->SetTexture(_defaultAvatar);
    _avatarId = player->AvatarId();
    if (!_avatarId.empty()) Detach(ShowAvatar(_avatarId));
}

void ShortProfileView::ShowBadge() {
    const Ref<InventoryManager> inventory = InventoryManager::Instance();
    const InventoryItemId badge = inventory->GetEquippedBadgeId();
    _badgeImage->SetEnabled(badge != InventoryItemId::None);
    if (badge != InventoryItemId::None) {
        _badgeImage->SetSprite(inventory->GetBadgeDefinition(badge)->GetSprite());
    }
}

Task<> ShortProfileView::ShowAvatar(std::string avatarId) {
    const Ref<ShortProfileView> self(this);
    const auto picture = co_await Skerrow::Instance()->GetAvatarImage(avatarId);
    // The player may have chosen another picture meanwhile.
    if (!self || !picture || avatarId != _avatarId) co_return;
    _avatarImage->SetTexture(TextureScaler::LoadTexture(*picture));
}

// --- What the player does ---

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
