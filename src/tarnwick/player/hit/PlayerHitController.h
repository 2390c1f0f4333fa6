#pragma once

#include "engine/physics/CapsuleCollider.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/hit/HitData.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}
namespace Vornhelm::Tarnwick::Player::Occlusion {
class PlayerOcclusionController;
}

namespace Vornhelm::Tarnwick::Player::Hit {

class PlayerHitbox;
class PlayerHitboxConfig;
class PlayerHitHandler;
struct HitRecord;

/// How a player is hit: the shapes that shots can hit, and the call that tells all clients of a hit. Each
/// client does the rest: HitManager applies the damage, the player reacts, and dead players fall.
class PlayerHitController : public Controller, public RemoteCallReceiver {
    REFLECTED(PlayerHitController, Controller)

  public:
    // --- Set-up ---

    void OnReset() override;
    void PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) override;
    void SetTeam(Game::Team team) override;

    // --- For weapons. They test the capsule first, and the bones only if they hit it. ---

    /// Surrounds the whole player, on a child object with the tag TriggerTags::PlayerTrigger. Disabled after
    /// PlayerController::SetCharacterVisible(false), and while the bones can be hit.
    const Ref<CapsuleCollider>& TriggerCollider() const { return _triggerCollider; }
    /// Replaces the capsule with the bones' shapes, and back. Always call both within the same cast.
    void EnableBoneHit();
    void DisableBoneHit();

    /// Notifies `shooter`, which may be null. Tells all clients of the hit, unless `shooter` is a team-mate
    /// who cannot hurt this player.
    void Hit(const HitData& hitData, const Ref<PlayerHitController>& shooter);

    // --- Events and queries. Handlers of destroyed components are not called. ---

    /// Raised when this player was hit, even if spawn protection stopped the damage.
    Event<const HitData&>& HitReceived() { return _hitReceived; }
    /// Raised at once when the local player has hit another one, whether or not the hit will count.
    Event<const Ref<PlayerController>&>& HitGiven() { return _hitGiven; }
    /// The player who sent the last hit on this player in this life, even if it did not count.
    const Tarnwick::RoomPlayer& LastShooter() const { return _lastShooter; }
    const Ref<PlayerController>& Player() const { return _player; }

    const RemoteCalls& GetRemoteCalls() const override;

  private:
    // --- Remote call: the bytes of a HitData. Anybody may send it. ---
    void HitViaServer(const Bytes& hitData, const Realtime::MessageInfo& info);

    void OnHitApplied(const HitRecord& record);
    void ShowImpact(const HitRecord& record) const;
    /// Notifies everyone who listens to this player's hits.
    void OnHitEvent(const HitRecord& record);
    /// Replaces the dead player with a ragdoll.
    void HandleDeath(const HitRecord& record);
    void CreateRagdoll(const HitData& hitData);
    /// Called when this player has hit `victim`. `canHit` is false for a team-mate whom they cannot hurt.
    void NotifyHitGiven(const Ref<PlayerController>& victim, bool canHit);

    AssetRef<PlayerHitboxConfig> _config;
    Ref<PlayerController> _player;
    Ref<Occlusion::PlayerOcclusionController> _occlusion;
    std::vector<Ref<PlayerHitHandler>> _handlers;
    OrderedMap<BipedMap::Bone, Ref<PlayerHitbox>> _hitboxes;
    bool _isForcedVisible = false;  // shown only while the bones are tested
    Ref<CapsuleCollider> _triggerCollider;
    Event<const HitData&> _hitReceived;
    Event<const Ref<PlayerController>&> _hitGiven;
    Tarnwick::RoomPlayer _lastShooter;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
