#pragma once

#include <string_view>

#include "engine/canvas/Canvas.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

class UiUtils {
  public:
    /// The nearest canvas on the object or above it; empty when there is none.
    static Ref<Canvas> FindCanvas(const Ref<Transform>& transform);
    /// A finger would reach the middle of that button: no dialog or screen lies over it. Keys that stand for
    /// buttons ask this.
    static bool IsReachable(const Component& button);
};

class TransformUtils {
  public:
    /// A child with that name anywhere below the parent: its own children first, then those of the first
    /// child, and so on. Empty when there is none.
    static Ref<Transform> FindChildRecursive(const Ref<Transform>& parent, std::string_view name);
    static void SetLayerRecursively(const Ref<SceneObject>& object, int layer);
};

}  // namespace Vornhelm::Tarnwick
