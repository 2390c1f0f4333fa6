#include "tarnwick/controls/hud/AmmoView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(AmmoView, _magazineAmmo, _ammoSlash, _restAmmo, _magazineColorNormal, _magazineColorCritical)

void AmmoView::SetVisible(bool visible) {
    for (const auto& text : {_magazineAmmo, _ammoSlash, _restAmmo}) text->SetEnabled(visible);
}

void AmmoView::SetCritical(bool critical) {
    const Color& color = critical ? _magazineColorCritical : _magazineColorNormal;
    // The player may have made his display more transparent.
    _magazineAmmo->SetColor(color.WithAlpha(_magazineAmmo->GetColor().a));
}

}  // namespace Vornhelm::Tarnwick::Controls
