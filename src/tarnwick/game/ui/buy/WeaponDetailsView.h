#pragma once

#include "tarnwick/game/ui/buy/GunParametersView.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// What a weapon is like.
class WeaponDetailsView : public View {
    REFLECTED(WeaponDetailsView, View)

  public:
    using WeaponRef = AssetRef<Inventory::WeaponParameters>;

    /// All that are on offer: guns are compared with each other.
    void SetWeapons(const std::vector<WeaponRef>& weapons);
    /// Weapons cost something.
    void SetCostVisible(bool visible);
    using View::Show;
    /// `missingMoney` is what the player lacks for it; 0 when he can have it.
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
