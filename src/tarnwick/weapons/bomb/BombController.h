#pragma once

#include "tarnwick/core/StateTracker.h"
#include "tarnwick/weapons/InputRestrictor.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/bomb/ActionProgressSource.h"
#include "tarnwick/weapons/bomb/BombSnapshots.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

class BombMap;
class BombParameters;

/// The bomb as a weapon: players plant it by holding the fire button on a bomb site. After that,
/// `BombManager` takes over.
class BombController : public WeaponController,
                       public ActionProgressSource,
                       public Controls::InputRestrictor {
    REFLECTED(BombController, WeaponController)

  public:
    /// How far below the hand the ground may be, in metres.
    static constexpr float PlantReach = 2;

    void Setup(const WeaponAssets& assets) override;
    void Initialize(InventoryItemId skinId) override;
    void Bind(const Ref<Player::PlayerController>& player) override;

    WeaponType Type() const override { return WeaponType::Bomb; }

    void Take(float time) override;
    /// Moves the bomb to the player's back, where others see it.
    void Put() override;
    void SetState(const WeaponStateFlags& flags, float deltaTime, float time) override;
    void SetViewMode(Player::ViewMode mode) override;
    void ApplyCharacterVisibility(bool isVisible) override;

    WeaponSnapshotRef CreateSnapshot() override;
    void SetSnapshot(const WeaponSnapshotRef& snapshot) override;

    // --- Planting ---

    bool IsInProgress() const override { return _bombState.Current == BombState::Planting; }
    float FillAmount() const override;
    float RemainingTime() const override;
    std::string ActionText() const override;

    bool BlocksMovement() const override { return IsInProgress(); }
    bool BlocksFire() const override { return false; }
    bool BlocksActions() const override { return IsInProgress(); }

  private:
    void SetBombState(BombState state) { _bombState.SetState(state, SnapshotTime()); }
    void Attach();
    void UpdateSwitching();
    void StartPlanting();
    void ContinuePlanting(float deltaTime);
    void CancelPlanting();
    /// Returns the hand's position, or one closer to the player if the bomb would reach into a wall there.
    Vector3 FindPlantPosition() const;
    void PlantBomb();

    AssetRef<BombParameters> _bombParameters;
    Ref<BombMap> _bombMap;
    StateTracker<BombState> _bombState;
    float _plantProgress = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
