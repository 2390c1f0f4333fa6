#include "tarnwick/controls/hud/AmmoView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(AmmoView)

void AmmoView::SetVisible(bool visible) {}
void AmmoView::SetMagazine(int16_t rounds) {}
void AmmoView::SetReserve(int16_t rounds) {}
void AmmoView::SetCritical(bool critical) {}

}  // namespace Vornhelm::Tarnwick::Controls
