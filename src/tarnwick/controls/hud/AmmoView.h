#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Controls {

/// The rounds in the magazine and those in reserve.
class AmmoView : public View {
    REFLECTED(AmmoView, View)

  public:
    /// Only shows or hides the texts, not the view itself.
    void SetVisible(bool visible);
    void SetMagazine(int16_t rounds) { _magazineAmmo->SetText(std::to_string(rounds)); }
    void SetReserve(int16_t rounds) { _restAmmo->SetText(std::to_string(rounds)); }
    /// Sets whether the magazine is nearly empty.
    void SetCritical(bool critical);

  private:
    Ref<Label> _magazineAmmo, _ammoSlash, _restAmmo;
    Color _magazineColorNormal, _magazineColorCritical;
};

}  // namespace Vornhelm::Tarnwick::Controls
