#include "tarnwick/controls/hud/AmmoView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(AmmoView, _magazineAmmo, _ammoSlash, _restAmmo, _magazineColorNormal, _magazineColorCritical)

void AmmoView::SetVisible(bool visible) {
    for (const auto& text : {_magazineAmmo, _ammoSlash, _restAmmo}) text->SetEnabled(visible);
}

void AmmoView::SetCritical(bool critical) {
    _magazineAmmo->SetColor(critical ? _magazineColorCritical : _magazineColorNormal);
}

}  // namespace Vornhelm::Tarnwick::Controls
