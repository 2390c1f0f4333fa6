#pragma once

#include <string>

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// A weapon or kit that takes a while to use. The HUD shows its progress.
class ActionProgressSource {
  public:
    virtual ~ActionProgressSource() = default;

    /// The functions below are only called while this is true.
    virtual bool IsInProgress() const = 0;
    /// How much of the bar is filled, from 1 down to 0.
    virtual float FillAmount() const = 0;
    /// In seconds.
    virtual float RemainingTime() const = 0;
    /// What the player is doing, in their language.
    virtual std::string ActionText() const = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
