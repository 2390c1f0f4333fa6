#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Keeps its rectangle in the safe area, the part of the screen that no notch or rounded corner hides. If it
/// is docked to an edge, it stays at that edge of the safe area; otherwise, it fills the safe area. The
/// parent must cover the whole screen. Buttons and texts belong inside, backgrounds outside.
class SafeArea : public Component {
    REFLECTED(SafeArea, Component)

  protected:
    void WhenCreated() override;
    void EachFrame() override { Fit(); }

  private:
    void Fit();

    Vector2 _anchorMin, _anchorMax;  // the anchors on a screen without notches
};

}  // namespace Engine
