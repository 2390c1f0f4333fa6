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

/// How a player is hit: the shapes that shots meet, and the call by which all clients learn of a hit. What
/// follows happens on each of them: HitManager reckons the damage, the player reacts, and the dead fall.
class PlayerHitController : public Controller, public RemoteCallReceiver {
    REFLECTED(PlayerHitController, Controller)

  public:
    // --- Set-up ---

    void OnReset() override;
    void PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) override;
    void SetTeam(Game::Team team) override;

    // --- For shots. They meet the capsule first; only then the bones are worth looking at. ---

    /// Around all of the player, tagged TriggerTags::PlayerTrigger; off while he is hidden. Its parent is
    /// the player's object.
    const Ref<CapsuleCollider>& TriggerCollider() const { return _triggerCollider; }
    /// The bones' shapes in place of the capsule, and back. Always both, within one cast.
    void EnableBoneHit();
    void DisableBoneHit();

    /// Tells all clients that this player was hit. The shooter is empty where nobody is to be
    /// told that he has hit.
    void Hit(const HitData& hitData, const Ref<PlayerHitController>& shooter);

    // --- What others hear. A handler whose component is gone falls away by itself. ---

    /// This player was hit, and it has counted.
    Event<const HitData&>& HitReceived() { return _hitReceived; }
    /// The own player has hit that one, whether or not it will count. It comes at once.
    Event<const Ref<PlayerController>&>& HitGiven() { return _hitGiven; }
    /// Who has sent the last hit on this player in this life; also one that did not count.
    const Tarnwick::RoomPlayer& LastShooter() const { return _lastShooter; }
    const Ref<PlayerController>& Player() const { return _player; }

    const RemoteCalls& GetRemoteCalls() const override;

  private:
    // --- What travels: the bytes of a HitData. Anybody may send it. ---
    void HitViaServer(const Bytes& hitData, const Realtime::MessageInfo& info);

    void OnHitApplied(const HitRecord& record);
    void ShowImpact(const HitRecord& record) const;
    /// Tells all who want to hear of this player's hits.
    void OnHitEvent(const HitRecord& record);
    /// Leaves his body, and the match until his next life.
    void Fall(const HitRecord& record);
    void CreateRagdoll(const HitData& hitData);
    /// This player has hit that one; it may be a team-mate, whom he cannot hurt.
    void NotifyHitGiven(const Ref<PlayerController>& victim, bool canHit);

    AssetRef<PlayerHitboxConfig> _config;
    Ref<PlayerController> _player;
    Ref<Occlusion::PlayerOcclusionController> _occlusion;
    std::vector<Ref<PlayerHitHandler>> _handlers;
    OrderedMap<BipedMap::Bone, Ref<PlayerHitbox>> _hitboxes;
    bool _isForcedVisible = false;  // while a shot looks for his bones
    Ref<CapsuleCollider> _triggerCollider;
    Event<const HitData&> _hitReceived;
    Event<const Ref<PlayerController>&> _hitGiven;
    Tarnwick::RoomPlayer _lastShooter;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
