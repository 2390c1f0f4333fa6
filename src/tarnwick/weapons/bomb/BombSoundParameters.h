#pragma once

#include "tarnwick/weapons/WeaponSoundParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// What the bomb sounds like: the asset Weapons/Bomb/Bomb_Sound. The texts are paths of sound events.
class BombSoundParameters : public WeaponSoundParameters {
    REFLECTED(BombSoundParameters, WeaponSoundParameters)

  public:
    /// The parameter of the beep event that selects its sound: the number of the beep step, and at the end
    /// FinalElementIndex. It is silent in step 0.
    static constexpr const char* ElementParameterName = "element";
    static constexpr int FinalElementIndex = 9;

    const std::string& BeepSoundEvent() const { return _beepSoundEvent; }
    const std::string& DefusedEvent() const { return _defusedEvent; }
    const std::string& DetonatedEvent() const { return _detonatedEvent; }

  private:
    std::string _beepSoundEvent, _defusedEvent, _detonatedEvent;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
