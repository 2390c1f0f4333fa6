#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/weapons/drop/WeaponDropMessages.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponDropParameters;
class WeaponParameters;

/// A weapon that lies on the ground, or flies there. It comes from the pool of WeaponDropManager.
class WeaponDropController : public Component {
    REFLECTED(WeaponDropController, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    // --- Set-up ---

    /// Once, when the pool makes it.
    void Setup(const AssetRef<WeaponParameters>& parameters,
               const AssetRef<WeaponDropParameters>& dropParameters);
    /// Each time it is dropped.
    void Initialize(int dropId, InventoryItemId skinId);
    /// Puts it where it was dropped, and throws it.
    void ApplyDropMessage(const WeaponDropMessage& message);
    void OnReturnToPool();

    // --- What others ask ---

    /// The same number on all clients.
    int DropId() const { return _dropId; }
    Inventory::WeaponId WeaponId() const { return _message.WeaponId; }
    InventoryItemId SkinId() const { return _message.SkinId; }
    std::uint8_t Slot() const { return WeaponIdExtension::GetSlot(WeaponId()); }
    const WeaponDropMessage& Message() const { return _message; }
    Ref<Transform> CachedTransform() const { return GetTransform(); }

    void PlayTakeSound();

  private:
    int _dropId = 0;
    WeaponDropMessage _message;
};

}  // namespace Vornhelm::Tarnwick::Inventory
