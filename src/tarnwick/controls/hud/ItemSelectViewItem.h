#pragma once

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/math/Curve.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponController;
}

namespace Vornhelm::Tarnwick::Controls {

/// One slot on the weapon wheel.
class ItemSelectViewItem : public Component {
    REFLECTED(ItemSelectViewItem, Component)

  public:
    /// Null shows an empty slot.
    void SetWeapon(const Ref<Inventory::WeaponController>& weapon);
    void SetHighlighted(bool isHighlighted);
    void StartFadeIn();

  protected:
    void EachFrame() override { Fade(); }

  private:
    void Fade();

    Ref<Image> _weaponImage;
    Ref<Label> _ammo;
    Ref<SceneObject> _header;  // visible while highlighted
    Ref<CanvasGroup> _group;
    Curve _fadeInCurve;
    float _fadeInDuration = 0;  // seconds

    double _fadeStart = 0;
    float _targetAlpha = 1;
};

}  // namespace Vornhelm::Tarnwick::Controls
