#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/CollimatorSightViewParams.h"
#include "tarnwick/controls/hud/HudComponentView.h"
#include "tarnwick/settings/ControlsSettingsStore.h"

namespace Engine {
class Camera;
}
namespace Vornhelm::Tarnwick::Inventory {
class WeaponController;
}
namespace Vornhelm::Tarnwick::Inventory::Gun {
class GunController;
}

namespace Vornhelm::Tarnwick::Controls {

/// What the player aims with: the crosshair, the scope or the red dot. Only one of them is shown at a time.
class AimView : public HudComponentView {
    REFLECTED(AimView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override {}
    void Refresh(const Ref<Player::PlayerController>& player) override;

    // --- The player's settings ---

    void SetSightStyle(Settings::AimSightType style);
    /// Takes a colour such as "#3b9110". Ignores an empty string, and logs an error for an invalid colour.
    void SetSightColor(const std::string& color);

  private:
    void ShowOnly(const Ref<SceneObject>& sight);
    void ShowCrosshair(const Inventory::WeaponController& weapon);
    void ShowSniperScope(const Inventory::Gun::GunController& gun);
    void ShowCollimator(const Inventory::Gun::GunController& gun);

    /// Returns the distance from the middle, in canvas units, at which a shot that is off by this angle hits.
    float OffsetOf(float degrees);
    void PlaceArms(float accuracy, float recoil);

    Ref<SceneObject> _defaultSight, _sniperSight, _collimatorSight;

    /// The four arms of the crosshair. The inner parts show the spread, the outer ones the recoil or the
    /// spread, whichever is larger. Their parents are rotated, so that up points away from the middle.
    std::vector<Ref<Image>> _accuracyPanels, _recoilPanels;
    Ref<Image> _centerPoint;

    // The scope's cross fades and blurs as the spread grows. The curves' x axis is the spread in degrees.
    Ref<Image> _sniperCrossLineHor, _sniperCrossLineVer;
    Ref<RectTransform> _sniperCrossBlurHor, _sniperCrossBlurVer;
    Curve _sniperCrossLineFadeCurve, _sniperCrossBlurShrinkCurve;
    float _sniperCrossBlurWidth = 0;

    CollimatorSightViewParams _collimatorSightViewParams;
    std::vector<Ref<Image>> _collimatorBackgrounds;
    Ref<Image> _collimatorSightPoint;

    Settings::AimSightType _sightStyle = Settings::AimSightType::DefaultDynamic;
    Ref<Camera> _camera;
};

}  // namespace Vornhelm::Tarnwick::Controls
