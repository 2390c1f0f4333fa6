#include "tarnwick/game/ui/buy/PlayerWeaponsView.h"

#include "tarnwick/ui/MoneyText.h"
#include "tarnwick/weapons/WeaponResources.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

FIELDS(PlayerWeaponView, _lineImage, _glowImage, _nameText)
FIELDS(PlayerWeaponsView, _weaponPrefab, _moneyText)

void PlayerWeaponView::SetWeapon(const Inventory::WeaponParameters& weapon) {
    _nameText->SetText(Inventory::WeaponResources::GetDisplayName(weapon, nullptr));
    _lineImage->SetSprite(weapon.Sprites().Line());
    _glowImage->SetSprite(weapon.Sprites().Glow());
}

void PlayerWeaponsView::WhenCreated() {
    _weapons.emplace(_weaponPrefab, 5);
    SetMoneyVisible(false);
}

void PlayerWeaponsView::SetWeapons(const std::vector<AssetRef<Inventory::WeaponParameters>>& weapons) {
    const int count = std::min(int(weapons.size()), _weapons->Capacity());
    for (size_t i = 0; const Ref<PlayerWeaponView>& view : _weapons->Take(count)) {
        view->SetWeapon(*weapons[i++]);
    }
}

void PlayerWeaponsView::SetMoney(int amount) {
    _moneyText->SetText(MoneyText(amount));
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
