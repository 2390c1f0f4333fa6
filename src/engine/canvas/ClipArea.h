#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Shows of everything below its object only what lies inside of its rectangle; the rest is not touched
/// either.
class ClipArea : public Component {
    REFLECTED(ClipArea, Component)

  protected:
    void WhenCreated() override { RectangleOf(*this)._clip = this; }
    void WhenDestroyed() override { RectangleOf(*this)._clip = nullptr; }
};

}  // namespace Engine
