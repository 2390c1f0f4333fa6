#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Keeps its rectangle in the part of the screen that no notch and no rounded corner hides: one that is
/// docked to an edge stays at that edge of the part, any other covers it. The parent has to cover the whole
/// screen. Buttons and texts have one, or lie below one; backgrounds lie beside it.
class SafeArea : public Component {
    REFLECTED(SafeArea, Component)

  protected:
    void WhenCreated() override;
    void EachFrame() override { Fit(); }

  private:
    void Fit();

    Vector2 _anchorMin, _anchorMax;  // where it is docked on a screen without notches
};

}  // namespace Engine
