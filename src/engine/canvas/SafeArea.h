#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Ties its rectangle to the part of the screen that no notch and no rounded corner hides. The parent has to
/// cover the whole screen. Buttons and texts go below it, backgrounds beside it.
class SafeArea : public Component {
    REFLECTED(SafeArea, Component)

  protected:
    void WhenCreated() override { Fit(); }
    void EachFrame() override { Fit(); }

  private:
    void Fit();
};

}  // namespace Engine
