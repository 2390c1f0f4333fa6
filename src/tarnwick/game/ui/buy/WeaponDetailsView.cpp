#include "tarnwick/game/ui/buy/WeaponDetailsView.h"

#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/MoneyText.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/model/WeaponMaterialManager.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

using Inventory::Gun::GunParameters;
using Main::Inventory::InventoryItemId;
using Main::Inventory::InventoryManager;

FIELDS(WeaponDetailsView, _nameText, _previewImage, _costTitle, _costText, _missingText, _gunParamtersView)

void WeaponDetailsView::SetWeapons(const std::vector<WeaponRef>& weapons) {
    std::vector<AssetRef<GunParameters>> guns;
    for (const WeaponRef& weapon : weapons) {
        if (const auto gun = weapon.As<GunParameters>()) guns.push_back(gun);
    }
    _gunParamtersView->AccumulateMaxima(guns);
}

void WeaponDetailsView::Show(const WeaponRef& weapon, int missingMoney) {
    Show();
    _nameText->SetText(weapon->DisplayName());
    const InventoryItemId skin =
        Inventory::WeaponMaterialManager::Instance()->GetEquippedSkinId(weapon->Id());
    _previewImage->SetSprite(Inventory::WeaponResources::GetIcon(
        *weapon, skin == InventoryItemId::None
                     ? nullptr
                     : InventoryManager::Instance()->GetSkinDefinition(skin).Get()));
    _costText->SetText(MoneyText(weapon->Cost()));
    _missingText->SetText(
        missingMoney > 0 ? Format(*LocalizationTerms::Inventory::Text3(), MoneyText(missingMoney)) : "");
    if (const auto gun = weapon.As<GunParameters>()) {
        _gunParamtersView->Show(*gun);
    } else {
        _gunParamtersView->Hide();
    }
}

void WeaponDetailsView::SetCostVisible(bool visible) {
    _costTitle->GetObject()->SetActive(visible);
    _costText->GetObject()->SetActive(visible);
}

void WeaponDetailsView::Clear() {
    Hide();
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
