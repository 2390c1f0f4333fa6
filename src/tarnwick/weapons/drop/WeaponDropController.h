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

/// A weapon that lies on the ground, or flies there. It comes from the pool of WeaponDropManager.
class WeaponDropController : public Component,
                             public ContactListener,
                             public Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(WeaponDropController, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    // --- Set-up ---

    /// Once, when the pool makes it. MissingComponentException when the model lacks one of its parts.
    void Setup(const AssetRef<WeaponParameters>& parameters,
               const AssetRef<WeaponDropParameters>& dropParameters);
    /// Each time it is dropped. The dropper is the actor number of who did it, 0 for the match itself.
    void Initialize(int dropId, InventoryItemId skinId, int32_t dropper);
    /// Puts it where it was dropped, and throws it.
    void ApplyDropMessage(const WeaponDropMessage& message);
    void OnReturnToPool();

    // --- What others ask ---

    /// The same number on all clients.
    int DropId() const { return _dropId; }
    int32_t Dropper() const { return _dropper; }
    /// When it was dropped, on the clock of this client's frames.
    double DropTime() const { return _dropTime; }
    Inventory::WeaponId WeaponId() const { return _weaponId; }
    InventoryItemId SkinId() const { return _skinId; }
    std::uint8_t Slot() const { return WeaponIdExtension::GetSlot(WeaponId()); }
    const WeaponDropMessage& Message() const { return _message; }
    Ref<Transform> CachedTransform() const { return GetTransform(); }
    const Ref<WeaponLodGroup>& LodGroup() const { return _lodGroup; }

    // --- What is heard and seen of it ---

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
    std::array<SoundInstanceRef, 2> _collisionSounds;  // in turn, so that one does not cut the other off
    size_t _nextCollisionSound = 0;
    SoundInstanceRef _takeSound;

    int _dropId = 0;
    int32_t _dropper = 0;
    double _dropTime = 0;
    InventoryItemId _skinId{};
    WeaponDropMessage _message;
};

}  // namespace Vornhelm::Tarnwick::Inventory
