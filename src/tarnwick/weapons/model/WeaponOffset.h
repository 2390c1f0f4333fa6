#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Points and poses around a weapon's model, for tools. The game does not use them.
class WeaponOffset : public Component {
    REFLECTED(WeaponOffset, Component)

  public:
    struct Places {
        RECORD(Places)
        std::vector<Vector3> _points;          // four
        std::vector<TransformMessage> _poses;  // eight
    };
    const Places& Offsets() const { return _offsets; }
    /// Two further poses.
    const std::vector<TransformMessage>& ExtraOffsets() const { return _extraOffsets; }

  private:
    Places _offsets;
    std::vector<TransformMessage> _extraOffsets;
};

}  // namespace Vornhelm::Tarnwick::Inventory
