#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/game/ui/radar/IRadarWeaponDrawer.h"
#include "tarnwick/game/ui/radar/RadarState.h"
#include "tarnwick/occlusion/IOcclusionListener.h"
#include "tarnwick/player/PlayerEventsListener.h"
#include "tarnwick/player/hit/HitEventsListener.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponDropController;
struct WeaponDropMessage;
struct WeaponTakeMessage;
}  // namespace Vornhelm::Tarnwick::Inventory

namespace Vornhelm::Tarnwick::Game::Radar {

/// What the players of a team see together: each client tells all others which enemies and weapons come into
/// its sight and which leave it. A radar shows what the own team has told.
class RadarManager : public SceneNetworkBehavior<RadarManager>,
                     public RemoteCallReceiver,
                     public Occlusion::Dynamic::IOcclusionListener,
                     public Player::Hit::HitEventsListener,
                     public Player::PlayerEventsListener {
    REFLECTED(RadarManager, SceneNetworkBehavior<RadarManager>)

  public:
    using PlayerRef = Ref<Player::PlayerController>;

    /// Whose radar it is; none while nobody is watched.
    void BindPlayer(const PlayerRef& player);
    /// Once a frame while there is a player. Marks of the dead and of those who were seen last so many
    /// seconds.
    RadarState GetState(float timeout);

    /// Weapons without a drawer are not on the radar. DuplicateKeyError for a second one of the same weapon.
    void RegisterWeaponDrawer(const std::shared_ptr<IRadarWeaponDrawer>& drawer);
    using WeaponDrawerTable = OrderedMap<Inventory::WeaponId, std::shared_ptr<IRadarWeaponDrawer>>;
    const WeaponDrawerTable& WeaponDrawers() const { return _weaponDrawers; }

    // --- What it hears ---

    void OnOcclusionBecameVisible(const Ref<Occlusion::Dynamic::ObjectOccludee>& occludee) override;
    void OnOcclusionBecameInvisible(const Ref<Occlusion::Dynamic::ObjectOccludee>& occludee) override;
    void OnHitEvent(const Player::Hit::HitRecord& record) override;
    void OnSuicideEvent(const RoomPlayer& player) override { ForgetSpots(player); }
    void OnLocalPlayerDestroyed(const PlayerRef& player) override { OnPlayerDestroyed(player); }
    void OnRemotePlayerDestroyed(const PlayerRef& player) override { OnPlayerDestroyed(player); }
    void OnPlayerLeft(const RoomPlayer& player) override;

    const RemoteCalls& GetRemoteCalls() const override;
    void OnReturnToPool() override;

  protected:
    void WhenCreated() override;
    void PostInitialize(const Realtime::List& data) override;
    void WhenDestroyed() override;

  private:
    using DropRef = Ref<Inventory::WeaponDropController>;

    void EnemySpottedViaServer(int32_t player, const Realtime::MessageInfo& info);
    void EnemyLostViaServer(int32_t player, const Realtime::MessageInfo& info);
    void WeaponSpottedViaServer(int32_t drop, std::uint8_t weaponId, const Vector3& position,
                                const Realtime::MessageInfo& info);
    void WeaponLostViaServer(int32_t drop, const Realtime::MessageInfo& info);

    void Report(const Ref<Occlusion::Dynamic::ObjectOccludee>& occludee, bool isSeen);
    Game::Team OwnTeam() const;
    /// What he has told counts for this radar. Who has lost his connection no longer sees anybody.
    bool IsTrusted(const RoomPlayer& sender) const;
    bool IsVisibleTeammate(const RoomPlayer& player) const;
    RoomPlayers UpdateSpotted();
    std::vector<RadarWeaponMark> CollectWeapons() const;
    /// Nothing is stored for somebody without a life.
    static void AddMark(RadarPlayerMarks& marks, const RoomPlayer& player, double time);

    /// Nobody reports him any more, and he reports nobody.
    void ForgetSpots(const RoomPlayer& player);
    void Forget(const RoomPlayer& player);
    void OnPlayerDestroyed(const PlayerRef& player);
    void OnWeaponDropped(DropRef drop, const Inventory::WeaponDropMessage& message);
    void OnWeaponPickedUp(const Inventory::WeaponTakeMessage& take,
                          const Inventory::WeaponDropMessage& message);
    void OnDropsCleared();

    // By who reports them
    OrderedMap<RoomPlayer, OrderedSet<RoomPlayer>> _spotsBySender;
    OrderedMap<RoomPlayer, OrderedSet<int32_t>> _dropSpotsBySender;
    RadarPlayerMarks _deathMarks, _lastSeenMarks;
    RadarPlayerMarks _spottedMarks;  // of the last update
    OrderedMap<int32_t, DropRef> _trackedDrops;
    PlayerRef _player;
    WeaponDrawerTable _weaponDrawers;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar
