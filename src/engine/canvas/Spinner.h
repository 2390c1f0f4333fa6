#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Rotates its rectangle, to show that something is in progress.
class Spinner : public Component {
    REFLECTED(Spinner, Component)

  protected:
    void EachFrame() override;

  private:
    float _turnsPerSecond = 0.8f;
};

}  // namespace Engine
