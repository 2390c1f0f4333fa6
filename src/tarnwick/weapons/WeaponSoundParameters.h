#pragma once

#include "engine/scene/Asset.h"
#include "tarnwick/weapons/animation/WeaponAnimationParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

/// The sounds of one weapon event: in first person, and heard from outside.
struct WeaponEventSound {
    RECORD(WeaponEventSound)
    Animation::WeaponEventType _eventType{};
    std::string _fpsSoundEvent, _tpsSoundEvent;
};

/// A weapon's sounds. All strings are paths of sound events; an empty one means silence.
class WeaponSoundParameters : public Asset {
    REFLECTED(WeaponSoundParameters, Asset)

  public:
    /// If there are several for the same event, the last one is used.
    const std::vector<WeaponEventSound>& EventSounds() const { return _eventSounds; }
    /// Played when the weapon is taken in hand.
    const std::string& FpsDeploySoundEvent() const { return _fpsDeploySoundEvent; }
    const std::string& TpsDeploySoundEvent() const { return _tpsDeploySoundEvent; }

  private:
    std::vector<WeaponEventSound> _eventSounds;
    std::string _fpsDeploySoundEvent, _tpsDeploySoundEvent;
};

}  // namespace Vornhelm::Tarnwick::Inventory

namespace Vornhelm::Tarnwick::Inventory::Gun {

class GunSoundParameters : public WeaponSoundParameters {
    REFLECTED(GunSoundParameters, WeaponSoundParameters)

  public:
    /// If this is empty, the gun makes none of the sounds below.
    const std::string& FpsShotEvent() const { return _fpsShotEvent; }
    const std::string& TpsShotEvent() const { return _tpsShotEvent; }
    /// Played when the sight is raised or lowered.
    const std::string& FpsScopeEvent() const { return _fpsScopeEvent; }
    const std::string& TpsScopeEvent() const { return _tpsScopeEvent; }
    /// The falling shells, which are only heard in first person.
    const std::string& ShellsEvent() const { return _shellsEvent; }

  private:
    std::string _fpsShotEvent, _tpsShotEvent, _fpsScopeEvent, _tpsScopeEvent, _shellsEvent;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

namespace Vornhelm::Tarnwick::Inventory::Knife {

class KnifeSoundParameters : public WeaponSoundParameters {
    REFLECTED(KnifeSoundParameters, WeaponSoundParameters)
};

}  // namespace Vornhelm::Tarnwick::Inventory::Knife
