#pragma once

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// The direction in which a collimator sight moves or has last moved.
enum class SightPhase {
    Neared = 0,  // on its way to the eye, or there
    Approaching = 1,
    MovingAway = 2,
    NotStated = 3,
    Default = 4  // on its way back, or at rest
};

/// The position of a collimator sight between the hip and the eye.
class GunRecoil {
  public:
    void Set(float amount, SightPhase phase) {
        _amount = amount;
        _phase = phase;
    }
    /// 0 at the hip, 1 at the eye.
    float Amount() const { return _amount; }
    SightPhase Phase() const { return _phase; }

  private:
    float _amount = 0;
    SightPhase _phase = SightPhase::Default;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
