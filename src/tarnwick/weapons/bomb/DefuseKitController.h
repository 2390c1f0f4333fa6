#pragma once

#include "tarnwick/weapons/InputRestrictor.h"
#include "tarnwick/weapons/KitController.h"
#include "tarnwick/weapons/bomb/ActionProgressSource.h"
#include "tarnwick/weapons/bomb/BombSnapshots.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

class DefuseKitParameters;

/// The guards' tool: players defuse the planted bomb by holding "use" near it. `BombManager` decides
/// who may defuse, and whether they succeed.
class DefuseKitController : public KitController,
                            public ActionProgressSource,
                            public Controls::InputRestrictor {
    REFLECTED(DefuseKitController, KitController)

  public:
    void Initialize(InventoryItemId skinId) override;
    WeaponType Type() const override { return WeaponType::DefuseKit; }

    /// Whether there is a bomb to defuse within the local player's reach.
    bool CanUse() const override;
    void SetState(const WeaponStateFlags& flags, float deltaTime, float time) override;

    WeaponSnapshotRef CreateSnapshot() override;
    void SetSnapshot(const WeaponSnapshotRef& snapshot) override;

    // --- Defusing ---

    bool IsInProgress() const override { return _state == DefuseKitState::Defusing; }
    float FillAmount() const override { return 1 - _progress; }
    float RemainingTime() const override;
    std::string ActionText() const override;

    bool BlocksMovement() const override { return IsInProgress(); }
    bool BlocksFire() const override { return IsInProgress(); }
    bool BlocksActions() const override { return IsInProgress(); }

  private:
    const DefuseKitParameters& KitParameters() const;
    double ElapsedTime() const;
    void Use();
    void Break();
    void PlayDefuseStartSound();

    float _progress = 0;
    DefuseKitState _state{};
    DefuseKitState _previousState{};  // when PlayDefuseStartSound was last called
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
