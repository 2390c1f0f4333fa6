#pragma once

namespace Vornhelm::Tarnwick::Controls {

/// A thing in use that keeps its bearer from something: a bomb while it is planted, a kit while it defuses.
/// `PlayerControls` asks the weapon in hand and the kit in each frame.
class InputRestrictor {
  public:
    virtual ~InputRestrictor() = default;

    /// Walking and jumping.
    virtual bool BlocksMovement() const = 0;
    virtual bool BlocksFire() const = 0;
    /// Dropping the weapon.
    virtual bool BlocksActions() const = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls
