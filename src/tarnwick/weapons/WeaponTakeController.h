#pragma once

#include "tarnwick/player/Controller.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponryController;

/// Lets the local player pick up what lies at his feet, if he has room for it.
class WeaponTakeController : public Player::Controller {
    REFLECTED(WeaponTakeController, Player::Controller)

  public:
    static constexpr float TakeDistance = 1;  // metres
    /// What he has dropped himself he leaves alone for so many seconds, or he would run into it again.
    static constexpr float OwnDropPause = 2;

    void OnReset() override;
    void SetTeam(Game::Team team) override;
    void PostInitialize() override;
    void OnReturnToPool() override;

  protected:
    void EachFrame() override;

  private:
    Ref<WeaponryController> _weaponry;
    bool _isBound = false;
};

}  // namespace Vornhelm::Tarnwick::Inventory
