#pragma once

#include "tarnwick/level/Team.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Player::Hit {
class PlayerHitController;
}
namespace Vornhelm::Tarnwick::Inventory {
class WeaponDropController;
class WeaponryController;
struct WeaponDropMessage;
struct WeaponTakeMessage;
}  // namespace Vornhelm::Tarnwick::Inventory

namespace Vornhelm::Tarnwick::Inventory::Bomb {

class BombController;
class BombEventsListener;
class BombExtendedParameters;
class BombParameters;
class BombSite;
class PlantedBombController;

/// The only bomb of a round: who carries it, where it is, who defuses it, how it ends. All clients get all
/// calls in the same order and apply the same rules, so the first valid call wins. Modes without a bomb have
/// no such manager: check HasInstance first.
class BombManager : public SceneNetworkBehavior<BombManager>, public RemoteCallReceiver {
    REFLECTED(BombManager, SceneNetworkBehavior<BombManager>)

  public:
    // --- Set-up ---

    /// Replaces the previous listener.
    void SetListener(const Ref<BombEventsListener>& listener) { _listener = listener; }
    /// Registers the local player's new character, and gives it the bomb if that character is the carrier.
    /// Throws ArgumentNullError if one of the arguments is null.
    void BindPlayer(const Ref<WeaponryController>& weaponry,
                    const Ref<Player::Hit::PlayerHitController>& hit);
    void UnbindPlayer(const Ref<WeaponryController>& weaponry);

    // --- Rounds; only for the master client ---

    /// Removes the bomb. Throws InvalidOperationError on other clients.
    void Clear();

    // --- The carrier ---

    /// Whether the round already has its bomb, wherever that is now.
    bool HasBomb() const;
    bool IsCarrier(const RoomPlayer& player) const;
    bool IsLocalCarrier() const;
    /// Whether this is the carrier's view.
    bool IsBombView(const Ref<Tarnwick::NetworkView>& view) const;
    /// Returns 0 if nobody carries the bomb.
    int32_t CarrierActorNumber() const;
    Ref<WeaponryController> GetCarrierWeaponry() const;
    /// Requests the round's bomb. If several players do, the first one gets it. Throws InvalidOperationError
    /// if the player has no character, or the round already has a bomb.
    void CreateBombForLocalCarrier();

    // --- Planting ---

    const std::vector<Ref<BombSite>>& BombSites() const { return _bombSites; }
    bool IsInBombSite(const Ref<Transform>& transform) const;
    /// Returns whether the bomb's holder is in a site, and tells the listener about the attempt to plant it.
    /// The position of the hands does not matter: at the site's edge, they may reach out of it.
    bool CheckPlantSite(const Ref<BombController>& bomb);
    void PlantBomb(const Vector3& position, float yRotation);

    // --- The planted bomb. Times are the room's, in seconds. The getters for its place throw
    //     InvalidOperationError while no bomb is planted. ---

    bool IsBombPlanted() const;
    double PlantTime() const { return _plantTime; }
    /// Remains set until the next bomb is planted. Null if the planter had already left when this client
    /// received the call.
    const RoomPlayer& Planter() const { return _planter; }
    Ref<Transform> GetPlantedBombTransform() const;
    Vector3 GetPlantedBombPosition() const;
    Ref<BombSite> GetPlantedSite() const;

    // --- Defusing ---

    /// Whether a planted bomb is within this distance of the local player's eye, and has neither exploded nor
    /// been defused. Throws InvalidOperationError if the player has no character.
    bool CanDefuse(float distance) const;
    /// Asks the room to let the local player defuse. Does nothing while another living player is defusing.
    void StartDefuse(float distance, float duration);
    void BreakDefuse();
    /// Whether a request of the local player is still pending.
    bool IsDefuseRequestPending() const { return _isDefuseRequestPending; }
    bool IsLocalSapper() const;
    double DefuseStartTime() const { return _defuseStartTime; }

    // --- Result ---

    /// Whether the bomb has exploded or been defused.
    bool IsFinished() const { return _isFinished; }
    bool IsExploded() const { return _isFinished && !_isDefused; }
    bool IsDefused() const { return _isDefused; }
    /// When the planted bomb is due to explode.
    double DetonationTime() const;
    /// ExplosionTime throws InvalidOperationError unless the bomb has exploded, DefusedTime unless it has
    /// been defused.
    double ExplosionTime() const;
    double DefusedTime() const;
    const RoomPlayer& Defuser() const { return _defuser; }

    const RemoteCalls& GetRemoteCalls() const override;

    // --- Callbacks of the room and the object pool ---

    void OnMasterClientSwitched(const RoomPlayer& newMaster) override;
    void OnPlayerActivityChanged(const RoomPlayer& player) override;
    void OnPlayerLeft(const RoomPlayer& player) override;
    void OnReturnToPool() override;

  protected:
    void WhenCreated() override;
    void PostInitialize(const Realtime::List& data) override;
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    static constexpr int32_t BombNotCreated = -2;  // the round has no bomb yet
    static constexpr int32_t Nobody = -1;          // nobody carries it, or nobody defuses it

    // --- Remote calls ---

    void SetInitBomberIsMeViaServer(int32_t bomberViewId, const Vector3& position, const Vector3& forward);
    void FixInactiveBomberViaServer(int32_t bomberViewId, const Vector3& position, const Vector3& direction);
    void PlantBombViaServer(int32_t bomberViewId, const Vector3& position, float yRotation,
                            const Realtime::MessageInfo& info);
    void StartDefuseViaServer(int32_t sapperViewId, int32_t currentSapperViewId, float defuseDuration,
                              const Realtime::MessageInfo& info);
    void BreakDefuseViaServer(int32_t sapperViewId, const Realtime::MessageInfo& info);
    void DoneViaServer(bool defused, int32_t finalSapperId, float time, const Realtime::MessageInfo& info);
    void ClearViaServer();

    // --- The carrier ---

    void GiveBombToLocalPlayer();
    void RemoveBombFromLocalPlayer();
    /// Drops the bomb for a carrier who cannot do it. If their character is gone, it falls where the round's
    /// first carrier got it.
    void FixInactiveBomber();
    /// Whether the bomb has a carrier, even if their character is gone.
    bool IsCarried() const { return _carrierViewId != BombNotCreated && _carrierViewId != Nobody; }
    bool IsCarrierInactive() const;
    void DropAbandonedBomb();
    void BindWeaponDropManager();
    void OnWeaponDropped(Ref<WeaponDropController> drop, const WeaponDropMessage& message);
    void OnWeaponTaken(const WeaponTakeMessage& take, const WeaponDropMessage& message);

    // --- Checks for planting and defusing ---

    static bool CouldBeInTeam(const Realtime::MessageInfo& info, Game::Team team);
    bool IsAtSite(const Vector3& position) const;

    // --- The course of the round. Times are the room's, in seconds. ---

    bool IsSapperAlive() const;
    double DefuseEnd() const { return _defuseStartTime + _sapperDefuseDuration; }
    /// Whether the defuse was complete by `time`, and before the bomb was due to explode.
    bool IsDefuseComplete(double time) const;
    /// Whether the sapper was alive when the defuse was complete, even if they have died since.
    bool HasSapperSurvived() const;
    void Done(bool isDefused, double secondsLeft);
    void HurtLocalPlayer();
    void ResetState();

    AssetRef<BombParameters> _parameters;
    AssetRef<BombExtendedParameters> _extendedParameters;
    Ref<PlantedBombController> _plantedBomb;
    std::vector<Ref<BombSite>> _bombSites;
    Ref<BombEventsListener> _listener;
    Ref<WeaponryController> _boundWeaponry;  // the local player's
    Ref<Player::Hit::PlayerHitController> _boundHitController;

    int32_t _carrierViewId = BombNotCreated;
    Vector3 _claimPosition, _claimForward;  // the first carrier's eyes, on getting the bomb
    float _carrierMissingTime = 0;          // seconds without a character that could carry it
    RoomPlayer _planter, _defuser;
    double _plantTime = 0;

    int32_t _sapperViewId = Nobody;
    double _defuseStartTime = 0;
    float _sapperDefuseDuration = 0;
    bool _isDefuseRequestPending = false;

    bool _doneRequested = false;
    bool _isFinished = false;
    bool _isDefused = false;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
