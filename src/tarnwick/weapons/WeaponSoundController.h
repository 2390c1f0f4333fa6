#pragma once

#include <map>

#include "engine/audio/AudioSystem.h"
#include "tarnwick/weapons/Controller.h"

namespace Vornhelm::Tarnwick::Inventory {

/// The sounds of taking a weapon in hand, and of its clips. In first person, they have no position; otherwise
/// they come from the holder, and are heard up to 20 m away.
class WeaponSoundController : public Controller {
    REFLECTED(WeaponSoundController, Controller)

  public:
    void Setup(const WeaponAssets& assets) override;
    void Take() override;
    void Put() override;
    /// Does nothing if the weapon has no sound for the event.
    void PlayEvent(Animation::WeaponEventType event);
    bool IsTooFar() const;

  protected:
    void WhenDestroyed() override;

  private:
    /// One sound in first person, and one that is heard from outside.
    struct Sounds {
        SoundInstanceRef fps, tps;
    };
    void Play(const Sounds& sounds);

    std::map<Animation::WeaponEventType, Sounds> _events;
    Sounds _deploy;
};

}  // namespace Vornhelm::Tarnwick::Inventory

namespace Vornhelm::Tarnwick::Inventory::Knife {

class KnifeSoundController : public WeaponSoundController {
    REFLECTED(KnifeSoundController, WeaponSoundController)
};

}  // namespace Vornhelm::Tarnwick::Inventory::Knife
