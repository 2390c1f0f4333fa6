#pragma once

#include <limits>

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// Shows something for a while, then hides itself. Each call to Show restarts the time.
class TimedView : public View {
    REFLECTED(TimedView, View)

  public:
    void Show() override;

  protected:
    void EachFrame() override;

  private:
    float _time = 2.5f;  // seconds for which it is shown
    /// When to hide. A routine would end silently if an object above this one were deactivated.
    double _end = std::numeric_limits<double>::infinity();
};

}  // namespace Vornhelm::Tarnwick::UI
