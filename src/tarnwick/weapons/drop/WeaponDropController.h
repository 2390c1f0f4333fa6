#pragma once

#include <array>

#include "engine/audio/AudioSystem.h"
#include "engine/physics/PhysicsListeners.h"
#include "engine/physics/RigidBody.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/weapons/drop/WeaponDropMessages.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponDropParameters;
class WeaponLodGroup;
class WeaponMaterialController;
class WeaponOcclusionController;
class WeaponParameters;

/// A weapon on the ground, or on its way there. It comes from WeaponDropManager's pool.
class WeaponDropController : public Component,
                             public ContactListener,
                             public Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(WeaponDropController, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    // --- Set-up ---

    /// Called once, when the pool creates it. Throws MissingComponentException if the model lacks a required
    /// part.
    void Setup(const AssetRef<WeaponParameters>& parameters,
               const AssetRef<WeaponDropParameters>& dropParameters);
    /// Called each time it is dropped. `dropper` is the player's actor number, or 0 if the master client has
    /// dropped it for them.
    void Initialize(int dropId, InventoryItemId skinId, int32_t dropper);
    /// Moves the weapon to where it was dropped, and throws it.
    void ApplyDropMessage(const WeaponDropMessage& message);
    void OnReturnToPool();

    // --- Properties ---

    /// The same on all clients.
    int DropId() const { return _dropId; }
    int32_t Dropper() const { return _dropper; }
    /// On this client's frame clock.
    double DropTime() const { return _dropTime; }
    Inventory::WeaponId WeaponId() const { return _weaponId; }
    InventoryItemId SkinId() const { return _skinId; }
    std::uint8_t Slot() const { return WeaponIdExtension::GetSlot(WeaponId()); }
    const WeaponDropMessage& Message() const { return _message; }
    Ref<Transform> CachedTransform() const { return GetTransform(); }
    const Ref<WeaponLodGroup>& LodGroup() const { return _lodGroup; }

    // --- Sounds and visibility ---

    void PlayTakeSound();
    void OnContactBegan(const Contact& contact) override;
    void OnOcclusionBecameVisible() override;
    void OnOcclusionBecameInvisible() override;

  protected:
    void WhenDestroyed() override;

  private:
    Inventory::WeaponId _weaponId{};
    AssetRef<WeaponDropParameters> _dropParameters;
    Ref<RigidBody> _body;
    Ref<WeaponLodGroup> _lodGroup;
    Ref<WeaponMaterialController> _materialController;
    Ref<WeaponOcclusionController> _occlusion;
    std::array<SoundInstanceRef, 2> _collisionSounds;  // used in turn, so that one does not cut off the other
    size_t _nextCollisionSound = 0;
    SoundInstanceRef _takeSound;

    int _dropId = 0;
    int32_t _dropper = 0;
    double _dropTime = 0;
    InventoryItemId _skinId{};
    WeaponDropMessage _message;
};

}  // namespace Vornhelm::Tarnwick::Inventory
