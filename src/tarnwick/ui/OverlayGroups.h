#pragma once

#include <vector>

#include "tarnwick/core/Engine.h"

namespace Engine {
class CanvasGroup;
}

namespace Vornhelm::Tarnwick {

/// Makes everything behind a screen transparent while that screen is shown over it.
class OverlayGroups {
  public:
    /// Gives the screen a canvas group of its own, which those above it do not change.
    void Prepare(SceneObject& screen);
    /// What was behind it becomes fully visible again, whatever it was before.
    void SetShown(bool shown);

  private:
    std::vector<Ref<CanvasGroup>> _groups;  // the screen's own first, then those above it
};

}  // namespace Vornhelm::Tarnwick
