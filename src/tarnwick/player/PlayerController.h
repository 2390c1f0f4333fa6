#pragma once

#include "tarnwick/level/Team.h"
#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/player/ViewMode.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Engine {
class Camera;
}
namespace Vornhelm::Tarnwick {
class SkinnedMeshLodGroup;
}
namespace Vornhelm::Tarnwick::Inventory {
class WeaponryController;
}
namespace Vornhelm::Tarnwick::Player::Aim {
class AimController;
}
namespace Vornhelm::Tarnwick::Player::Animation {
class BodyAnimationController;
}
namespace Vornhelm::Tarnwick::Player::Arms {
class ArmsAnimationController;
}
namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
class PlayerHitController;
}  // namespace Vornhelm::Tarnwick::Player::Hit
namespace Vornhelm::Tarnwick::Player::Movement {
class MovementController;
}
namespace Vornhelm::Tarnwick::Player::Occlusion {
class PlayerOcclusionController;
}

namespace Vornhelm::Tarnwick::Player {

class BipedMap;
class Controller;
class PlayerFPSCamera;
class PlayerMainCamera;
struct PlayerInputSnapshot;
struct PlayerSnapshot;

/// One player in a match, the own one or another. It calls all the components that he consists of (each a
/// Controller) in their order on the object, and carries the three calls of a life: its beginning, the end of
/// its protection, and a death without a killer.
///
/// His object comes from a pool and lives many lives:
///
///     Setup                    once, when the object is made
///     Initialize               the room service hands it out: he has a team and is hidden
///     PostInitialize           he is there, and PlayerManager tells its listeners: on his own screen
///                              when the server has confirmed it, on others with his first snapshot
///     ApplyInput, SetSnapshot  in each frame: the one for the own player, the other for all others
///     OnReturnToPool           his owner has destroyed him
class PlayerController : public NetworkBehavior,
                         public RemoteCallReceiver,
                         public Tarnwick::Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(PlayerController, NetworkBehavior)

  public:
    // --- Set-up, by PlayerModelFactory and PlayerManager ---

    /// ArgumentNullError for a missing model, MissingComponentException for a missing part of the player.
    void Setup(const Ref<Player::BipedMap>& character, const Ref<Player::BipedMap>& arms);
    void Initialize(Game::Team team);
    void OnObjectInstantiated(const Realtime::MessageInfo& info) override;
    void PostInitialize();
    void OnReturnToPool();

    // --- A life. Who does not own the player changes nothing by these, and gets an error in the log. ---

    /// Begins it on all clients. Nothing happens while he is alive. The protection lasts so many seconds.
    void Instantiate(int32_t health, int32_t armor, bool hasHelmet, bool isUntouchable,
                     float untouchableDuration);
    void CancelUntouchable();
    /// He dies without a killer.
    void Die();
    /// He leaves his weapons, thrown in that direction, and goes.
    void DropWeaponsAndDestroy(const Vector3& direction);
    /// Takes his object away from all clients.
    void DestroyPlayer();

    // --- Each frame ---

    /// One step of the own player. It is computed here and nowhere else.
    void ApplyInput(const PlayerInputSnapshot& input, float deltaTime);
    /// What he tells the others now; a new record each time.
    std::shared_ptr<PlayerSnapshot> CreateSnapshot();
    void SetSnapshot(const std::shared_ptr<PlayerSnapshot>& snapshot);

    // --- How he is seen ---

    /// First person: arms in place of the character. It does nothing when he is seen so already.
    void SwitchToFpsView();
    void SwitchToTpsView();
    /// Hidden, he cannot be hit either. What he is given holds through a change of view, and
    /// when a wall hides him.
    void SetCharacterVisible(bool isVisible);
    bool IsCharacterVisible() const { return _isCharacterVisible; }
    /// None only in the pool.
    Player::ViewMode ViewMode() const { return _viewMode; }

    void OnOcclusionBecameVisible() override;
    void OnOcclusionBecameInvisible() override;

    // --- Cameras that look through his eyes (PlayerControllerCameras.cpp) ---

    /// The camera follows him until it is bound to another or released. ArgumentNullError for none.
    void AttachMainCamera(const Ref<Camera>& camera);
    void AttachFpsCamera(const Ref<Camera>& camera);
    void ReleaseCameras();
    /// For the cameras, when they let go of him.
    void ClearMainCamera() { _mainCamera = nullptr; }
    void ClearFpsCamera() { _fpsCamera = nullptr; }
    /// Empty unless one follows him.
    const Ref<PlayerMainCamera>& MainCamera() const { return _mainCamera; }
    const Ref<PlayerFPSCamera>& FpsCamera() const { return _fpsCamera; }
    /// His eyes: where it stands and looks is where he shoots.
    const Ref<Transform>& MainCameraHolder() const { return _mainCameraHolder; }
    /// Switched off, arms and weapon are not seen in first person.
    const Ref<SceneObject>& FpsCameraHolder() const { return _fpsCameraHolder; }
    /// Shakes the main camera; called for each hit that he takes.
    void OnHit(const Hit::HitData& hitData);

    // --- Who he is ---

    /// His actor number in the room; -1 in the pool.
    int32_t PlayerId() const { return _playerId; }
    /// Empty in the pool.
    const Tarnwick::RoomPlayer& RoomPlayer() const { return _roomPlayer; }
    /// He is the own player. NetworkView()->IsMine() says something else: it also holds for the master while
    /// another player is away.
    bool IsLocal() const { return _roomPlayer && _roomPlayer->IsLocal(); }
    Game::Team Team() const { return _team; }
    int32_t Health() const;
    int32_t Armor() const;
    bool IsDead() const;
    bool HasHelmet() const;
    /// Seconds that he has been moved, over all lives of this object. All times in his snapshots
    /// are on this clock.
    float SimulationTime() const { return _simulationTime; }

    // --- What he consists of; set from Setup on ---

    const Ref<Aim::AimController>& AimController() const { return _aimController; }
    const Ref<Movement::MovementController>& MovementController() const { return _movementController; }
    const Ref<Animation::BodyAnimationController>& BodyAnimationController() const {
        return _bodyAnimationController;
    }
    const Ref<Inventory::WeaponryController>& WeaponryController() const { return _weaponryController; }
    const Ref<Arms::ArmsAnimationController>& ArmsController() const { return _armsController; }
    const Ref<Hit::PlayerHitController>& HitController() const { return _hitController; }
    const Ref<Occlusion::PlayerOcclusionController>& OcclusionController() const {
        return _occlusionController;
    }
    /// The model that stands for him now: arms in first person, else the character. Empty in the pool.
    const Ref<Player::BipedMap>& BipedMap() const { return _bipedMap; }
    /// Of the character, whatever stands for him now.
    const Ref<SkinnedMeshLodGroup>& CharacterLodGroup() const { return _characterLodGroup; }
    Ref<Transform> CachedTransform() const { return GetTransform(); }

    const RemoteCalls& GetRemoteCalls() const override;

  protected:
    void EachFrame() override;
    void EachLateFrame() override;

  private:
    // --- What travels: calls count only from the player's owner ---

    void InstantiateViaServer(int32_t health, int32_t armor, bool hasHelmet, bool isUntouchable,
                              float untouchableDuration, const Realtime::MessageInfo& info);
    void DieViaServer();
    void CancelUntouchableViaServer();

    /// Runs one of the hooks of Controller on all of them, in their order.
    template <class... Parameters, class... Arguments>
    void CallAll(void (Controller::*hook)(Parameters...), const Arguments&... arguments);
    void Prepare(const Ref<Player::BipedMap>& model, void (Controller::*hook)(const Ref<Player::BipedMap>&));
    void SetBipedMap(const Ref<Player::BipedMap>& model);
    void SetViewMode(Player::ViewMode viewMode);
    /// Whether this client owns him; if not, the log says what was tried.
    bool CheckOwner(const char* what) const;

    Ref<Transform> _mainCameraHolder;
    Ref<SceneObject> _fpsCameraHolder;
    Ref<Player::BipedMap> _characterBiped, _armsBiped;

    std::vector<Ref<Controller>> _controllers;
    Ref<Aim::AimController> _aimController;
    Ref<Movement::MovementController> _movementController;
    Ref<Animation::BodyAnimationController> _bodyAnimationController;
    Ref<Inventory::WeaponryController> _weaponryController;
    Ref<Arms::ArmsAnimationController> _armsController;
    Ref<Hit::PlayerHitController> _hitController;
    Ref<Occlusion::PlayerOcclusionController> _occlusionController;

    Ref<Player::BipedMap> _bipedMap;
    Ref<SkinnedMeshLodGroup> _lodGroup;  // of the model that stands for him now
    Ref<SkinnedMeshLodGroup> _characterLodGroup;
    Ref<PlayerMainCamera> _mainCamera;
    Ref<PlayerFPSCamera> _fpsCamera;
    Game::Team _team = Game::Team::None;
    Player::ViewMode _viewMode = Player::ViewMode::None;
    bool _isCharacterVisible = false;
    bool _hasBegun = false;   // the call that begins his life has come
    bool _isStarted = false;  // PostInitialize has run in this life
    /// To a float, frames would add nothing any more after some days.
    double _simulationTime = 0;
    int32_t _playerId = -1;
    Tarnwick::RoomPlayer _roomPlayer;
};

}  // namespace Vornhelm::Tarnwick::Player
