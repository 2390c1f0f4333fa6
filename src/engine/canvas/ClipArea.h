#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Clips its object and everything below it to its rectangle. What lies outside cannot be touched either.
class ClipArea : public Component {
    REFLECTED(ClipArea, Component)

  protected:
    void WhenCreated() override { RectangleOf(*this)._clip = this; }
    void WhenDestroyed() override { RectangleOf(*this)._clip = nullptr; }
};

}  // namespace Engine
