#pragma once

#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/player/PlayerCharacters.h"
#include "tarnwick/test/WeaponAnimationTool.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

/// The scene PoseTest: a soldier frozen at one moment of a weapon animation. To check a pose, edit the
/// scene file and look at the picture.
class WeaponConfigurator : public Component {
    REFLECTED(WeaponConfigurator, Component)

  public:
    void Configure();

  protected:
    void WhenStarted() override { Configure(); }
    void EachFrame() override;

  private:
    void Prepare() const;

    std::string _ctArms;
    Player::PlayerCharacters _ctCharacters;
    WeaponId _weaponId{};
    std::string _clip;          // Idle, Fire, Reload, …: the weapon's own states
    float _normalizedTime = 0;  // in the clip, 0 to 1

    Ref<Player::PlayerController> _player;
    Ref<WeaponAnimationTool> _tool;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
