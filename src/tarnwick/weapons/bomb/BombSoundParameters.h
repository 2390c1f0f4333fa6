#pragma once

#include "tarnwick/weapons/WeaponSoundParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// The bomb's sounds: the asset Weapons/Bomb/Bomb_Sound. The strings are paths of sound events.
class BombSoundParameters : public WeaponSoundParameters {
    REFLECTED(BombSoundParameters, WeaponSoundParameters)

  public:
    /// The parameter that selects the beep event's sound: the index of the beep step, and FinalElementIndex
    /// at the end. Step 0 is silent.
    static constexpr const char* ElementParameterName = "element";
    static constexpr int FinalElementIndex = 9;

    const std::string& BeepSoundEvent() const { return _beepSoundEvent; }
    const std::string& DefusedEvent() const { return _defusedEvent; }
    const std::string& DetonatedEvent() const { return _detonatedEvent; }

  private:
    std::string _beepSoundEvent, _defusedEvent, _detonatedEvent;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
