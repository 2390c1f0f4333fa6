#pragma once

#include "tarnwick/weapons/WeaponSoundController.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// A gun's shots, falling shells and sight. A burst is one sound: it goes on until StopShot.
class GunSoundController : public WeaponSoundController {
    REFLECTED(GunSoundController, WeaponSoundController)

  public:
    /// Also for each further shot of a burst. With few rounds left the magazine rings.
    void PlayShot(bool isAmmunitionLow);
    void StopShot();
    /// The sight goes to the eye, and back. Repeated calls sound once.
    void PlaySightIn();
    void PlaySightOut();
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
