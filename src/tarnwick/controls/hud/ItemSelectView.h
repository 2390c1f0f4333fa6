#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponController;
}

namespace Vornhelm::Tarnwick::Controls {

/// The wheel on which the player swipes to another weapon. Items 1 to 4 are the slots, 0 is the middle, which
/// reloads.
class ItemSelectView : public View {
    REFLECTED(ItemSelectView, View)

  public:
    /// Fades in with nothing highlighted.
    void Show() override;
    /// By slot, from slot 1 on; empty ones are none.
    void SetWeapons(const std::vector<Ref<Inventory::WeaponController>>& weapons);
    void Highlight(int item);
};

}  // namespace Vornhelm::Tarnwick::Controls
