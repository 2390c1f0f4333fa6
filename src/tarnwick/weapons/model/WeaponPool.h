#pragma once

namespace Vornhelm::Tarnwick::Inventory {

/// The weapon objects of a match.
class WeaponPool {};

}  // namespace Vornhelm::Tarnwick::Inventory
