#pragma once

#include "engine/runtime/Enum.h"
#include "tarnwick/level/BaseZone.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

enum class BombSiteType { A = 0, B = 1 };
ENUM_NAMES(BombSiteType, A, B)

/// The bomb can be planted here.
class BombSite : public BaseZone {
    REFLECTED(BombSite, BaseZone)

  public:
    BombSiteType Type() const { return _type; }
    void SetType(BombSiteType type) { _type = type; }
    /// From where to show a bomb that lies there: the highest corner, or another upper one when a crate hides
    /// the bomb from it.
    Vector3 ChooseViewpoint(const Vector3& bomb) const;

  private:
    BombSiteType _type = BombSiteType::A;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
