#pragma once

#include <string>

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// A weapon or kit whose use takes a while. The head-up display shows how far it is.
class ActionProgressSource {
  public:
    virtual ~ActionProgressSource() = default;

    /// The rest is asked only while this is true.
    virtual bool IsInProgress() const = 0;
    /// Of the bar: from 1 down to 0.
    virtual float FillAmount() const = 0;
    /// In seconds.
    virtual float RemainingTime() const = 0;
    /// What is done, in the player's language.
    virtual std::string ActionText() const = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
