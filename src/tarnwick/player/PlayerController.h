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

/// A player in a match, local or remote. Calls all the components that the player consists of (each a
/// Controller) in their order on the object, and has the three remote calls of a life: its start, the end of
/// its protection, and a death without a killer.
///
/// The object is pooled and lives many lives:
///
///     Setup                    once, when the object is created
///     Initialize               when the room service takes it from the pool: it has a team and is hidden
///     PostInitialize           when the player appears, and PlayerManager notifies its listeners: for the
///                              local player once the server has confirmed the spawn, for others with
///                              their first snapshot
///     ApplyInput, SetSnapshot  each frame: the first for the local player, the second for all others
///     OnReturnToPool           when the player's owner has destroyed it or left the room
class PlayerController : public NetworkBehavior,
                         public RemoteCallReceiver,
                         public Tarnwick::Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(PlayerController, NetworkBehavior)

  public:
    // --- Set-up and pooling ---

    /// Throws ArgumentNullError if a model is missing, MissingComponentException if a component is.
    void Setup(const Ref<Player::BipedMap>& character, const Ref<Player::BipedMap>& arms);
    void Initialize(Game::Team team);
    void OnObjectInstantiated(const Realtime::MessageInfo& info) override;
    void PostInitialize();
    void OnReturnToPool();

    // --- A life; only for the client that owns the player ---

    /// Starts a life on all clients. Changes nothing while the player is alive. `untouchableDuration` is in
    /// seconds.
    void Instantiate(int32_t health, int32_t armor, bool hasHelmet, bool isUntouchable,
                     float untouchableDuration);
    void CancelUntouchable();
    /// Makes the player die on all clients, without a killer.
    void Die();
    /// Drops the player's weapons, thrown in the given direction, and destroys the player.
    void DropWeaponsAndDestroy(const Vector3& direction);
    /// Removes the player's object from all clients.
    void DestroyPlayer();

    // --- Each frame ---

    /// Simulates one step of the local player; no other client does so.
    void ApplyInput(const PlayerInputSnapshot& input, float deltaTime);
    /// Returns the state that is sent to the other clients.
    std::shared_ptr<PlayerSnapshot> CreateSnapshot();
    void SetSnapshot(const std::shared_ptr<PlayerSnapshot>& snapshot);

    // --- View and visibility ---

    /// Shows first-person arms in place of the character. Does nothing if the player is already seen that
    /// way.
    void SwitchToFpsView();
    void SwitchToTpsView();
    /// Hidden players cannot be hit. The setting persists when the view changes and when a wall hides the
    /// player.
    void SetCharacterVisible(bool isVisible);
    bool IsCharacterVisible() const { return _isCharacterVisible; }
    /// None only in the pool.
    Player::ViewMode ViewMode() const { return _viewMode; }

    void OnOcclusionBecameVisible() override;
    void OnOcclusionBecameInvisible() override;

    // --- Cameras that look through the player's eyes (PlayerControllerCameras.cpp) ---

    /// Makes the camera follow the player until it is attached to another player or released. Throws
    /// ArgumentNullError if there is no camera.
    void AttachMainCamera(const Ref<Camera>& camera);
    void AttachFpsCamera(const Ref<Camera>& camera);
    void ReleaseCameras();
    /// Called by the cameras when they stop following the player.
    void ClearMainCamera() { _mainCamera = nullptr; }
    void ClearFpsCamera() { _fpsCamera = nullptr; }
    /// Null unless such a camera follows the player.
    const Ref<PlayerMainCamera>& MainCamera() const { return _mainCamera; }
    const Ref<PlayerFPSCamera>& FpsCamera() const { return _fpsCamera; }
    /// The player's eyes, where shots start.
    const Ref<Transform>& MainCameraHolder() const { return _mainCameraHolder; }
    /// While it is inactive, arms and weapon are hidden in first person.
    const Ref<SceneObject>& FpsCameraHolder() const { return _fpsCameraHolder; }
    /// Shakes the main camera. Called for each hit that the player takes.
    void OnHit(const Hit::HitData& hitData);

    // --- Identity and state ---

    /// The player's actor number in the room; -1 in the pool.
    int32_t PlayerId() const { return _playerId; }
    /// Null in the pool.
    const Tarnwick::RoomPlayer& RoomPlayer() const { return _roomPlayer; }
    /// Whether this is the local player. NetworkView()->IsMine() is not the same: it is also true on the
    /// master client while another player is disconnected.
    bool IsLocal() const { return _roomPlayer && _roomPlayer->IsLocal(); }
    Game::Team Team() const { return _team; }
    int32_t Health() const;
    int32_t Armor() const;
    bool IsDead() const;
    bool HasHelmet() const;
    /// Seconds for which the player has been simulated, over all lives of this object. All times in the
    /// player's snapshots are on this clock.
    float SimulationTime() const { return _simulationTime; }

    // --- The player's components and models ---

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
    /// The model that currently represents the player: the arms in first person, otherwise the character.
    /// Null in the pool.
    const Ref<Player::BipedMap>& BipedMap() const { return _bipedMap; }
    /// Always the character's, whichever model represents the player.
    const Ref<SkinnedMeshLodGroup>& CharacterLodGroup() const { return _characterLodGroup; }
    Ref<Transform> CachedTransform() const { return GetTransform(); }

    const RemoteCalls& GetRemoteCalls() const override;

  protected:
    void EachFrame() override;
    void EachLateFrame() override;

  private:
    // --- Remote calls, only accepted from the player's owner ---

    void InstantiateViaServer(int32_t health, int32_t armor, bool hasHelmet, bool isUntouchable,
                              float untouchableDuration, const Realtime::MessageInfo& info);
    void DieViaServer();
    void CancelUntouchableViaServer();

    /// Calls one of the hooks of Controller on all components, in their order.
    template <class... Parameters, class... Arguments>
    void CallAll(void (Controller::*hook)(Parameters...), const Arguments&... arguments);
    void Prepare(const Ref<Player::BipedMap>& model, void (Controller::*hook)(const Ref<Player::BipedMap>&));
    void SetBipedMap(const Ref<Player::BipedMap>& model);
    void SetViewMode(Player::ViewMode viewMode);
    /// Whether this client owns the player; if not, logs what was attempted.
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
    Ref<SkinnedMeshLodGroup> _lodGroup;  // of the model that currently represents the player
    Ref<SkinnedMeshLodGroup> _characterLodGroup;
    Ref<PlayerMainCamera> _mainCamera;
    Ref<PlayerFPSCamera> _fpsCamera;
    Game::Team _team = Game::Team::None;
    Player::ViewMode _viewMode = Player::ViewMode::None;
    bool _isCharacterVisible = false;
    bool _hasLifeStarted = false;     // the call that starts this life has arrived
    bool _isPostInitialized = false;  // PostInitialize has run in this life
    /// A double: after some days, adding a frame's time would no longer change a float.
    double _simulationTime = 0;
    int32_t _playerId = -1;
    Tarnwick::RoomPlayer _roomPlayer;
};

}  // namespace Vornhelm::Tarnwick::Player
