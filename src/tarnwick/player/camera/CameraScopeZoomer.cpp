#include "tarnwick/player/camera/CameraScopeZoomer.h"

#include "engine/math/Numbers.h"
#include "engine/scene/Clock.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/gun/GunController.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(CameraScopeZoomer, _fov)

using Inventory::Gun::GunAimState;
using Inventory::Gun::GunController;
using Inventory::Gun::SightType;

static constexpr float Zoomed = 20;  // degrees, for all guns
static constexpr float AtOnce = 0;

void CameraScopeZoomer::Bind(const Ref<PlayerController>& player) {
    _player = player;
    ZoomTo(_fov, AtOnce);
}

void CameraScopeZoomer::ZoomTo(float fieldOfView, float speed) {
    const auto camera = GetComponent<Camera>();
    const float part = speed == AtOnce ? 1 : speed * Clock::FrameTime();
    camera->SetFieldOfView(Lerp(camera->FieldOfView(), fieldOfView, part));
}

void CameraScopeZoomer::EachFrame() {
    const auto gun = _player ? _player->WeaponryController()->CurrentWeapon().As<GunController>() : nullptr;
    if (!gun) return ZoomTo(_fov, AtOnce);
    const SightType sight = gun->GunParameters().GetSightType();
    const GunAimState state = gun->State();
    if (sight == SightType::SniperScope && state == GunAimState::Aiming) {
        ZoomTo(Zoomed, 20);
    } else if (sight == SightType::CollimatorSight &&
               (state == GunAimState::Aiming || state == GunAimState::StartingAiming)) {
        ZoomTo(Zoomed, 17);
    } else {
        ZoomTo(_fov,
               sight == SightType::CollimatorSight && state == GunAimState::FinishingAiming ? 20 : AtOnce);
    }
}

}  // namespace Vornhelm::Tarnwick::Player
