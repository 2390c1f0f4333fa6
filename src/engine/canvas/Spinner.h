#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Turns its rectangle for as long as it is seen: something is on its way.
class Spinner : public Component {
    REFLECTED(Spinner, Component)

  protected:
    void EachFrame() override;

  private:
    float _turnsPerSecond = 0.8f;
};

}  // namespace Engine
