#pragma once

#include "tarnwick/core/StateTracker.h"
#include "tarnwick/weapons/KnifeParameters.h"
#include "tarnwick/weapons/WeaponController.h"

namespace Vornhelm::Tarnwick::Inventory {

/// The weapon that players always have. They spawn with it and cannot lose it.
class KnifeController : public WeaponController {
    REFLECTED(KnifeController, WeaponController)

  public:
    /// The distance up to which a stroke leaves marks on walls, in metres.
    static constexpr float HitDistance = 1.2f;

    void Setup(const WeaponAssets& assets) override;
    void Bind(const Ref<Player::PlayerController>& player) override;

    WeaponType Type() const override { return WeaponType::Knife; }
    bool CanDrop() const override { return false; }

    void Take(float time) override;
    void SetState(const WeaponStateFlags& flags, float deltaTime, float time) override;

    WeaponSnapshotRef CreateSnapshot() override;

  private:
    /// The progress of drawing the knife. Strokes do not wait for it.
    enum class KnifeState { None = 0, Switching = 2, TryToSwitch = 3, Ready = 4 };

    void UpdateSwitchState();
    void Hit();
    void CastHit(const Vector3& start, const Vector3& direction);

    AssetRef<KnifeParameters> _knifeParameters;
    StateTracker<KnifeState> _switchState;
    float _lastHitTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory
