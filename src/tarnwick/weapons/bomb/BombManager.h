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

/// The one bomb of a round: who carries it, where it lies, who defuses it, how it ends. All clients get all
/// calls in one order and judge them alike, so the first that fits wins. Only the defuse mode has such a
/// manager: ask HasInstance first. Players are named by the view ids of their weaponry.
class BombManager : public SceneNetworkBehavior<BombManager>, public RemoteCallReceiver {
    REFLECTED(BombManager, SceneNetworkBehavior<BombManager>)

  public:
    // --- Set-up ---

    /// Who hears of the bomb; the one before no longer does.
    void SetListener(const Ref<BombEventsListener>& listener) { _listener = listener; }
    /// The local player's new character. He gets the bomb if it is his. ArgumentNullError without one of
    /// them.
    void BindPlayer(const Ref<WeaponryController>& weaponry,
                    const Ref<Player::Hit::PlayerHitController>& hit);
    void UnbindPlayer(const Ref<WeaponryController>& weaponry);

    // --- The round; for the master client ---

    /// No bomb any more, for a new round. InvalidOperationError on other clients.
    void Clear();

    // --- The carrier ---

    /// Somebody has got it in this round, wherever it is now.
    bool HasBomb() const;
    bool IsCarrier(const RoomPlayer& player) const;
    bool IsLocalCarrier() const;
    /// Whether the view is that of the carrier.
    bool IsBombView(const Ref<Tarnwick::NetworkView>& view) const;
    /// 0 when nobody carries it.
    int32_t CarrierActorNumber() const;
    Ref<WeaponryController> GetCarrierWeaponry() const;
    /// Asks for the bomb; of several players the first gets it. InvalidOperationError without a character, or
    /// when the round has its bomb.
    void CreateBombForLocalCarrier();

    // --- Planting ---

    const std::vector<Ref<BombSite>>& BombSites() const { return _bombSites; }
    bool IsInBombSite(const Ref<Transform>& transform) const;
    /// The same for who holds the bomb, and tells the listener that he tries to plant it. His hands would
    /// leave the site while they plant it at its edge.
    bool CheckPlantSite(const Ref<BombController>& bomb);
    void PlantBomb(const Vector3& position, float yRotation);

    // --- The planted bomb. Times are the room's, in seconds; what has not happened raises
    //     InvalidOperationError. ---

    bool IsBombPlanted() const;
    double PlantTime() const { return _plantTime; }
    /// Also when it has gone off, until the next plant; empty when he has left.
    const RoomPlayer& Planter() const { return _planter; }
    Ref<Transform> GetPlantedBombTransform() const;
    Vector3 GetPlantedBombPosition() const;
    Ref<BombSite> GetPlantedSite() const;

    // --- Defusing ---

    /// A bomb lies within that distance of the local player's eye, and it is not too late.
    bool CanDefuse(float distance) const;
    /// Asks to be the one who defuses. Does nothing while somebody alive does it already.
    void StartDefuse(float distance, float duration);
    void BreakDefuse();
    /// The own question has not come back yet.
    bool IsDefuseRequestPending() const { return _isDefuseRequestPending; }
    bool IsLocalSapper() const;
    double DefuseStartTime() const { return _defuseStartTime; }

    // --- How it ended ---

    /// It went off or was defused.
    bool IsFinished() const { return _isFinished; }
    bool IsExploded() const { return _isFinished && !_isDefused; }
    bool IsDefused() const { return _isDefused; }
    /// When a planted one is to go off.
    double DetonationTime() const;
    double ExplosionTime() const;
    double DefusedTime() const;
    const RoomPlayer& Defuser() const { return _defuser; }

    const RemoteCalls& GetRemoteCalls() const override;

    // --- From the room ---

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
    static constexpr int32_t Nobody = -1;          // it lies somewhere; also when nobody defuses

    // --- What travels ---

    void SetInitBomberIsMeViaServer(int32_t bomberViewId, const Vector3& position, const Vector3& forward);
    void FixInactiveBomberViaServer(int32_t bomberViewId, const Vector3& position, const Vector3& direction);
    void PlantBombViaServer(int32_t bomberViewId, const Vector3& position, float yRotation,
                            const Realtime::MessageInfo& info);
    void StartDefuseViaServer(int32_t sapperViewId, int32_t currentSapperViewId, float defuseDuration,
                              const Realtime::MessageInfo& info);
    void BreakDefuseViaServer(int32_t sapperViewId, const Realtime::MessageInfo& info);
    void DoneViaServer(bool defused, int32_t finalSapperId, float time, const Realtime::MessageInfo& info);
    void ClearViaServer();

    // --- Whose bomb it is ---

    void GiveBombToLocalPlayer();
    void RemoveBombFromLocalPlayer();
    /// Lets it fall where its carrier was, when he cannot do so himself.
    void FixInactiveBomber();
    /// By a character, which may be gone.
    bool IsCarried() const { return _carrierViewId != BombNotCreated && _carrierViewId != Nobody; }
    bool IsCarrierInactive() const;
    void LetFallWhatNobodyHas();
    void BindWeaponDropManager();
    void OnWeaponDropped(Ref<WeaponDropController> drop, const WeaponDropMessage& message);
    void OnWeaponTaken(const WeaponTakeMessage& take, const WeaponDropMessage& message);

    // --- Who plants or defuses is of the right side, and near ---

    static bool IsOf(const Realtime::MessageInfo& info, Game::Team team);
    bool IsAtSite(const Vector3& position) const;

    // --- The end. Times are the room's, in seconds. ---

    bool IsSapperAlive() const;
    double DefuseEnd() const { return _defuseStartTime + _sapperDefuseDuration; }
    /// Somebody has defused it for long enough, and in time.
    bool IsDefuseComplete(double time) const;
    /// He was alive when his defuse was complete, whatever has happened to him since.
    bool HasSapperSurvived() const;
    void Done(bool isDefused, double secondsLeft);
    void HurtLocalPlayer();
    void ResetState();

    AssetRef<BombParameters> _parameters;
    AssetRef<BombExtendedParameters> _extendedParameters;
    Ref<PlantedBombController> _plantedBomb;
    std::vector<Ref<BombSite>> _bombSites;
    Ref<BombEventsListener> _listener;
    Ref<WeaponryController> _boundWeaponry;  // of the local player
    Ref<Player::Hit::PlayerHitController> _boundHitController;

    int32_t _carrierViewId = BombNotCreated;
    Vector3 _claimPosition, _claimForward;  // the eye of who got the round's bomb
    float _carrierGoneFor = 0;              // seconds without a character that could carry it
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
