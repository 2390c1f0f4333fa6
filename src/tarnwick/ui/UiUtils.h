#pragma once

#include <string_view>

#include "engine/canvas/Canvas.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

class UiUtils {
  public:
    /// Returns the nearest canvas on the object or above it, or an empty reference.
    static Ref<Canvas> FindCanvas(const Ref<Transform>& transform);
    /// Whether a finger would reach the middle of the button, because no dialog or screen covers it. For
    /// keys that press buttons.
    static bool IsReachable(const Component& button);
};

class TransformUtils {
  public:
    /// Returns the first descendant with that name: the parent's own children come first, then all
    /// descendants of its first child, and so on. Returns an empty reference if there is none.
    static Ref<Transform> FindChildRecursive(const Ref<Transform>& parent, std::string_view name);
    static void SetLayerRecursively(const Ref<SceneObject>& object, int layer);
};

}  // namespace Vornhelm::Tarnwick
