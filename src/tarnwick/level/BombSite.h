#pragma once

#include "engine/runtime/Enum.h"
#include "tarnwick/level/BaseZone.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

enum class BombSiteType { A = 0, B = 1 };
ENUM_NAMES(BombSiteType, A, B)

/// A zone in which the bomb can be planted.
class BombSite : public BaseZone {
    REFLECTED(BombSite, BaseZone)

  public:
    BombSiteType Type() const { return _type; }
    void SetType(BombSiteType type) { _type = type; }
    /// Returns the point from which to show a bomb at this position: an upper corner of the zone, if possible
    /// one from which the bomb is visible.
    Vector3 ChooseViewpoint(const Vector3& bomb) const;

  private:
    BombSiteType _type = BombSiteType::A;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
