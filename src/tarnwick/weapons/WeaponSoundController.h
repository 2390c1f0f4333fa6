#pragma once

#include <map>

#include "engine/audio/AudioSystem.h"
#include "tarnwick/weapons/Controller.h"

namespace Vornhelm::Tarnwick::Inventory {

/// A weapon's sounds but for its shots: when it is taken out, and what happens to it in its clips. Its bearer
/// hears them without a place; others hear them at his, up to 20 m away.
class WeaponSoundController : public Controller {
    REFLECTED(WeaponSoundController, Controller)

  public:
    void Setup(const WeaponAssets& assets) override;
    void Take() override;
    void Put() override;
    /// Silent for an event that the weapon has no sound for.
    void PlayEvent(Animation::WeaponEventType event);
    bool IsTooFar() const;

  protected:
    void WhenDestroyed() override;

  private:
    /// One sound as its bearer hears it, and one as the others do.
    struct Sounds {
        SoundInstanceRef own, others;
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
