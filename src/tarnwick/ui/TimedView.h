#pragma once

#include <limits>

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// Says something for a while and hides by itself. Each Show gives it its whole time again.
class TimedView : public View {
    REFLECTED(TimedView, View)

  public:
    void Show() override;

  protected:
    void EachFrame() override;

  private:
    float _time = 2.5f;  // seconds for which it is shown
    /// No routine: one would end without a word when what stands above it is switched off meanwhile.
    double _end = std::numeric_limits<double>::infinity();
};

}  // namespace Vornhelm::Tarnwick::UI
