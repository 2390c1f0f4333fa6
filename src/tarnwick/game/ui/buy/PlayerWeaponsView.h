#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/ViewPool.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// A weapon that the player carries.
class PlayerWeaponView : public View {
    REFLECTED(PlayerWeaponView, View)

  public:
    void SetWeapon(const Inventory::WeaponParameters& weapon);

  private:
    Ref<Image> _lineImage, _glowImage;
    Ref<Label> _nameText;
};

/// What the player has: the first five weapons, and the money.
class PlayerWeaponsView : public View {
    REFLECTED(PlayerWeaponsView, View)

  public:
    void SetWeapons(const std::vector<AssetRef<Inventory::WeaponParameters>>& weapons);
    void SetMoney(int amount);
    /// Hidden by default.
    void SetMoneyVisible(bool visible) { _moneyText->GetObject()->SetActive(visible); }

  protected:
    void WhenCreated() override;

  private:
    Ref<PlayerWeaponView> _weaponPrefab;
    Ref<Label> _moneyText;
    std::optional<ViewPool<PlayerWeaponView>> _weapons;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
