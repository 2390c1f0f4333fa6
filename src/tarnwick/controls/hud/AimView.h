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

/// The crosshair, the scope and the red dot: what the player aims with. One of them is shown at a time.
class AimView : public HudComponentView {
    REFLECTED(AimView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override {}
    void Refresh(const Ref<Player::PlayerController>& player) override;

    // --- As the player has set it ---

    void SetSightStyle(Settings::AimSightType style);
    /// A colour like "#3b9110". An empty text changes nothing, nor does one that is no colour.
    void SetSightColor(const std::string& color);

  private:
    void ShowOnly(const Ref<SceneObject>& sight);
    void ShowCrosshair(const Inventory::WeaponController& weapon);
    void ShowSniperScope(const Inventory::Gun::GunController& gun);
    void ShowCollimator(const Inventory::Gun::GunController& gun);

    /// How far from the middle a shot lies that misses by that angle, in canvas units.
    float OffsetOf(float degrees);
    void PlaceArms(float accuracy, float recoil);

    Ref<SceneObject> _defaultSight, _sniperSight, _collimatorSight;

    /// Four arms. The inner parts show how far shots scatter, the outer ones how far the gun has climbed.
    /// Their parents are turned, so that up leads away from the middle.
    std::vector<Ref<Image>> _accuracyPanels, _recoilPanels;
    Ref<Image> _centerPoint;

    // Over the degrees by which a shot may miss: what moves too much to aim is blurred.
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
