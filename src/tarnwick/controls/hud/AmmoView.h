#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Controls {

/// The rounds in the magazine and those in reserve.
class AmmoView : public View {
    REFLECTED(AmmoView, View)

  public:
    /// Switches the texts only; the view itself stays where it is.
    void SetVisible(bool visible);
    void SetMagazine(int16_t rounds);
    void SetReserve(int16_t rounds);
    /// The magazine is nearly empty.
    void SetCritical(bool critical);
};

}  // namespace Vornhelm::Tarnwick::Controls
