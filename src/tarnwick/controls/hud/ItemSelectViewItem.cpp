#include "tarnwick/controls/hud/ItemSelectViewItem.h"

#include "engine/scene/Clock.h"
#include "tarnwick/weapons/gun/GunController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ItemSelectViewItem, _weaponImage, _ammo, _header, _group, _fadeInCurve, _fadeInDuration)

void ItemSelectViewItem::SetWeapon(const Ref<Inventory::WeaponController>& weapon) {
    const auto* const gun = dynamic_cast<const Inventory::Gun::GunController*>(weapon.Get());
    _weaponImage->SetEnabled(bool(weapon));
    _ammo->SetEnabled(gun);
    if (weapon) _weaponImage->SetSprite(weapon->Parameters()->Sprites().Icon());
    if (gun) _ammo->SetText(Format("{0} / {1}", gun->MagazineAmmo(), gun->ReserveAmmo()));
}

void ItemSelectViewItem::SetHighlighted(bool isHighlighted) {
    _header->SetActive(isHighlighted);
    _targetAlpha = isHighlighted ? 1 : 0.7f;
}

void ItemSelectViewItem::StartFadeIn() {
    _fadeStart = Clock::Time();
    Fade();
}

void ItemSelectViewItem::Fade() {
    const float time = Clock::Time() - _fadeStart;
    const float most = time < _fadeInDuration ? _fadeInCurve.Evaluate(time / _fadeInDuration) : 1;
    _group->SetAlpha(std::min(_targetAlpha, most));
}

}  // namespace Vornhelm::Tarnwick::Controls
