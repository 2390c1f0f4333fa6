#include "tarnwick/controls/hud/AimView.h"

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/gun/GunController.h"
#include "tarnwick/weapons/gun/GunRecoil.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(AimView, _defaultSight, _sniperSight, _collimatorSight, _accuracyPanels, _recoilPanels, _centerPoint,
       _sniperCrossLineHor, _sniperCrossLineVer, _sniperCrossBlurHor, _sniperCrossBlurVer,
       _sniperCrossLineFadeCurve, _sniperCrossBlurShrinkCurve, _sniperCrossBlurWidth,
       _collimatorSightViewParams, _collimatorBackgrounds, _collimatorSightPoint)

using Inventory::Gun::GunAimState;
using Inventory::Gun::GunController;
using Inventory::Gun::SightType;
using Settings::AimSightType;

// --- The player's settings ---

void AimView::SetSightStyle(AimSightType style) {
    _sightStyle = style;
    for (const auto& panel : _recoilPanels) panel->SetEnabled(style == AimSightType::DefaultDynamic);
    for (const auto& panel : _accuracyPanels) panel->SetEnabled(style != AimSightType::Point);
    _centerPoint->SetEnabled(style != AimSightType::ClassicStatic);
    PlaceArms(0, 0);
}

void AimView::SetSightColor(const std::string& color) {
    if (color.empty()) return;
    const std::optional<Color> parsed = Color::TryParse(color);
    if (!parsed) return Log::Of<AimView>().Error("invalid colour for the crosshair: " + color);
    for (const auto& panel : _accuracyPanels) panel->SetColor(*parsed);
    for (const auto& panel : _recoilPanels) panel->SetColor(*parsed);
    _centerPoint->SetColor(*parsed);
}

// --- Each frame ---

void AimView::Refresh(const Ref<Player::PlayerController>& player) {
    const auto& weapon = player->WeaponryController()->CurrentWeapon();
    if (!weapon) return;
    const auto* const gun = dynamic_cast<const GunController*>(weapon.Get());
    const SightType sight = gun ? gun->GunParameters().GetSightType() : SightType::Default;
    if (sight == SightType::SniperScope) {
        ShowSniperScope(*gun);
    } else if (sight == SightType::CollimatorSight && gun->State() != GunAimState::NotAiming) {
        ShowCollimator(*gun);
    } else {
        ShowCrosshair(*weapon);
    }
}

void AimView::ShowOnly(const Ref<SceneObject>& sight) {
    for (const auto& each : {_defaultSight, _sniperSight, _collimatorSight}) each->SetActive(each == sight);
}

void AimView::ShowCrosshair(const Inventory::WeaponController& weapon) {
    ShowOnly(_defaultSight);
    if (_sightStyle == AimSightType::ClassicStatic || _sightStyle == AimSightType::Point) return;
    const Inventory::RecoilOffset offset = weapon.GetRecoilOffset();
    const float accuracy = OffsetOf(offset.SpreadAngle);
    PlaceArms(accuracy, std::max(accuracy, OffsetOf(offset.KickAngle)));
}

float AimView::OffsetOf(float degrees) {
    if (!_camera) _camera = Camera::Main();
    if (!_camera) return 0;
    const auto tangent = [](float angle) { return std::tan(angle * DegreesToRadians); };
    return 0.5f * RectangleOf(*this).Height() * tangent(degrees) / tangent(_camera->FieldOfView() / 2);
}

void AimView::PlaceArms(float accuracy, float recoil) {
    for (const auto& panel : _accuracyPanels) panel->GetTransform()->SetLocalPosition({0, accuracy, 0});
    for (const auto& panel : _recoilPanels) panel->GetTransform()->SetLocalPosition({0, recoil, 0});
}

/// Sniper rifles have no sight at all while the player does not look through the scope.
void AimView::ShowSniperScope(const GunController& gun) {
    const bool isAiming = gun.State() == GunAimState::Aiming;
    ShowOnly(isAiming ? _sniperSight : nullptr);
    if (!isAiming) return;
    const float spread = gun.GetRecoilOffset().SpreadAngle;
    const float width = _sniperCrossBlurWidth * _sniperCrossBlurShrinkCurve.Evaluate(spread);
    _sniperCrossBlurHor->SetWidth(width);
    _sniperCrossBlurVer->SetWidth(width);
    const float alpha = _sniperCrossLineFadeCurve.Evaluate(spread);
    _sniperCrossLineHor->SetAlpha(alpha);
    _sniperCrossLineVer->SetAlpha(alpha);
}

void AimView::ShowCollimator(const GunController& gun) {
    ShowOnly(_collimatorSight);
    const CollimatorSightViewParams& params = _collimatorSightViewParams;
    const float amount = gun.Recoil().Amount();
    float background = 1, point = 1;
    switch (gun.State()) {
        case GunAimState::StartingAiming:
            background = params.BackgroundFadeInCurve().Evaluate(amount);
            point = params.SightPointFadeInCurve().Evaluate(amount);
            break;
        case GunAimState::FinishingAiming:
            background = params.BackgroundFadeOutCurve().Evaluate(amount);
            point = params.SightPointFadeInCurve().Evaluate(amount);
            break;
        case GunAimState::AimingReload:
            return;
        default:
            break;
    }
    for (const auto& image : _collimatorBackgrounds)
        image->SetAlpha(background * params.BackgroundAlpha() / 255);
    _collimatorSightPoint->SetAlpha(point);
}

}  // namespace Vornhelm::Tarnwick::Controls
