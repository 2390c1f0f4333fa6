#pragma once

#include "tarnwick/game/ui/buy/GunParametersView.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// The details of a weapon.
class WeaponDetailsView : public View {
    REFLECTED(WeaponDetailsView, View)

  public:
    using WeaponRef = AssetRef<Inventory::WeaponParameters>;

    /// Sets the weapons of the match, to compare guns with each other.
    void SetWeapons(const std::vector<WeaponRef>& weapons);
    void SetCostVisible(bool visible);
    using View::Show;
    /// `missingMoney` is how much the player lacks to buy the weapon, or 0.
    void Show(const WeaponRef& weapon, int missingMoney);
    void Clear();

  protected:
    void WhenCreated() override { Clear(); }

  private:
    Ref<Label> _nameText;
    Ref<Image> _previewImage;
    Ref<Label> _costTitle, _costText, _missingText;
    Ref<GunParametersView> _gunParamtersView;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
