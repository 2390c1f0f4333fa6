#pragma once

#include <vector>

#include "tarnwick/core/Engine.h"

namespace Engine {
class CanvasGroup;
}

namespace Vornhelm::Tarnwick {

/// Makes the canvas groups that contain a screen transparent while the screen is shown.
class OverlayGroups {
  public:
    /// Gives the screen its own canvas group, which its ancestors' groups do not affect.
    void Prepare(SceneObject& screen);
    /// Hiding the screen makes the groups that contain it opaque, even if they were not before.
    void SetShown(bool shown);

  private:
    std::vector<Ref<CanvasGroup>> _groups;  // the screen's own first, then its ancestors'
};

}  // namespace Vornhelm::Tarnwick
