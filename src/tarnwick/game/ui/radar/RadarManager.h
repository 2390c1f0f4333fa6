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
/// view and disappear. A radar shows what its own team has reported.
class RadarManager : public SceneNetworkBehavior<RadarManager>,
                     public RemoteCallReceiver,
                     public Occlusion::Dynamic::IOcclusionListener,
                     public Player::Hit::HitEventsListener,
                     public Player::PlayerEventsListener {
    REFLECTED(RadarManager, SceneNetworkBehavior<RadarManager>)

  public:
    using PlayerRef = Ref<Player::PlayerController>;

    /// Sets whose radar it is, or null for nobody's.
    void BindPlayer(const PlayerRef& player);
    /// Returns what the radar shows. Called once per frame while there is a player. Marks of players who died
    /// or went out of sight last for `timeout` seconds.
    RadarState GetState(float timeout);

    /// Weapons without a drawer are not shown on the radar. Throws DuplicateKeyError for a second drawer of
    /// the same weapon.
    void RegisterWeaponDrawer(const std::shared_ptr<IRadarWeaponDrawer>& drawer);
    using WeaponDrawerTable = OrderedMap<Inventory::WeaponId, std::shared_ptr<IRadarWeaponDrawer>>;
    const WeaponDrawerTable& WeaponDrawers() const { return _weaponDrawers; }

    // --- Events ---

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
    /// Whether this radar uses the player's reports. Disconnected players no longer see anybody.
    bool IsTrusted(const RoomPlayer& sender) const;
    bool IsVisibleTeammate(const RoomPlayer& player) const;
    RoomPlayers UpdateSpotted();
    std::vector<RadarWeaponMark> CollectWeapons() const;
    /// Does nothing for a player who has no character.
    static void AddMark(RadarPlayerMarks& marks, const RoomPlayer& player, double time);

    /// Removes the reports of enemies that the player has sent, and those about the player.
    void ForgetSpots(const RoomPlayer& player);
    void Forget(const RoomPlayer& player);
    void OnPlayerDestroyed(const PlayerRef& player);
    void OnWeaponDropped(DropRef drop, const Inventory::WeaponDropMessage& message);
    void OnWeaponPickedUp(const Inventory::WeaponTakeMessage& take,
                          const Inventory::WeaponDropMessage& message);
    void OnDropsCleared();

    // By the player who reports them
    OrderedMap<RoomPlayer, OrderedSet<RoomPlayer>> _spotsBySender;
    OrderedMap<RoomPlayer, OrderedSet<int32_t>> _dropSpotsBySender;
    RadarPlayerMarks _deathMarks, _lastSeenMarks;
    RadarPlayerMarks _spottedMarks;  // from the last update
    OrderedMap<int32_t, DropRef> _trackedDrops;
    PlayerRef _player;
    WeaponDrawerTable _weaponDrawers;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar
