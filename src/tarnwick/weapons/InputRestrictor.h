#pragma once

namespace Vornhelm::Tarnwick::Controls {

/// An item that restricts its user: the bomb while it is being planted, the kit while the player defuses.
/// `PlayerControls` asks the weapon in hand and the kit.
class InputRestrictor {
  public:
    virtual ~InputRestrictor() = default;

    /// Whether the player can neither walk nor jump.
    virtual bool BlocksMovement() const = 0;
    virtual bool BlocksFire() const = 0;
    /// Whether the player cannot drop the weapon.
    virtual bool BlocksActions() const = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls
