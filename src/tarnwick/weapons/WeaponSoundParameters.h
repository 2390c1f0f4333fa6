#pragma once

#include "engine/scene/Asset.h"
#include "tarnwick/weapons/animation/WeaponAnimationParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

/// The sounds of one event of a weapon, as its bearer and as all others hear it.
struct WeaponEventSound {
    RECORD(WeaponEventSound)
    Animation::WeaponEventType _eventType{};
    std::string _fpsSoundEvent, _tpsSoundEvent;
};

/// What a weapon sounds like; all texts are paths of sound events, and an empty one is silence.
class WeaponSoundParameters : public Asset {
    REFLECTED(WeaponSoundParameters, Asset)

  public:
    /// Of two for the same event the later one counts.
    const std::vector<WeaponEventSound>& EventSounds() const { return _eventSounds; }
    /// When it is taken in hand.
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
    /// Without it the gun makes none of these sounds.
    const std::string& FpsShotEvent() const { return _fpsShotEvent; }
    const std::string& TpsShotEvent() const { return _tpsShotEvent; }
    /// The sight goes up or down.
    const std::string& FpsScopeEvent() const { return _fpsScopeEvent; }
    const std::string& TpsScopeEvent() const { return _tpsScopeEvent; }
    /// Empty shells fall; only the bearer hears them.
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
