#include "tarnwick/controls/hud/WeaponInfoView.h"

#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/gun/GunController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(WeaponInfoView, _weaponImage, _weaponGlowImage, _ammoView)

using Main::Inventory::InventoryItemId;
using Main::Inventory::InventoryManager;
using Main::Inventory::ItemRarity;

static bool IsMagazineCritical(const Inventory::Gun::GunController& gun) {
    return gun.MagazineAmmo() <= gun.GunParameters().Ammunition().GetMagazineCapacity() / 4;
}

void WeaponInfoView::SetPlayer(const Ref<Player::PlayerController>& player) {
    _weapon = nullptr;
}

void WeaponInfoView::Refresh(const Ref<Player::PlayerController>& player) {
    const auto& weapon = player->WeaponryController()->CurrentWeapon();
    if (weapon && weapon != _weapon) ShowWeapon(*weapon);
    _weapon = weapon;
    if (!weapon) {
        _weaponImage->SetEnabled(false);
        _weaponGlowImage->SetEnabled(false);
    }
    const auto* const gun = dynamic_cast<const Inventory::Gun::GunController*>(weapon.Get());
    _ammoView->SetVisible(gun);
    if (!gun) return;
    _ammoView->SetMagazine(gun->MagazineAmmo());
    _ammoView->SetReserve(gun->ReserveAmmo());
    _ammoView->SetCritical(IsMagazineCritical(*gun));
}

/// Rare skins glow for those who own them.
void WeaponInfoView::ShowWeapon(const Inventory::WeaponController& weapon) {
    const auto& sprites = weapon.Parameters()->Sprites();
    _weaponImage->SetSprite(sprites.Icon());
    _weaponImage->SetEnabled(true);

    const auto skin = weapon.SkinId();
    const auto inventory = skin != InventoryItemId::None ? InventoryManager::Instance() : nullptr;
    const bool glows =
        inventory && inventory->HasItem(skin) && inventory->GetRarity(skin) >= ItemRarity::Rare;
    _weaponGlowImage->SetEnabled(glows);
    if (!glows) return;
    _weaponGlowImage->SetSprite(sprites.Glow());
    _weaponGlowImage->SetColor(inventory->GetItemColor(skin));
}

}  // namespace Vornhelm::Tarnwick::Controls
