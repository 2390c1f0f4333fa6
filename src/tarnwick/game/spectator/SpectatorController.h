#pragma once

#include "tarnwick/player/PlayerEventsListener.h"
#include "tarnwick/player/hit/HitEventsListener.h"
#include "tarnwick/room/RoomCallbacks.h"

namespace Engine {
class Camera;
}
namespace Vornhelm::Tarnwick::Effects {
class KillCamera;
}

namespace Vornhelm::Tarnwick::Game {

/// Lets a dead player watch his living team-mates through their eyes. When one of them is killed, the camera
/// stays with his body for a moment and then goes on to the next.
class SpectatorController : public RoomBehavior,
                            public Player::PlayerEventsListener,
                            public Player::Hit::HitEventsListener {
    REFLECTED(SpectatorController, RoomBehavior)

  public:
    // --- Set-up: once, before anything else ---

    /// MissingComponentException for a main camera without a KillCamera.
    void SetCameras(const Ref<Camera>& fpsCamera, const Ref<Camera>& mainCamera);
    /// It has begun (true) or ended.
    void SetModeChangedHandler(Action<bool> handler) { _modeChanged = std::move(handler); }
    /// It has ended because nobody is left whom one could watch.
    void SetCancelledHandler(Action<> handler) { _cancelled = std::move(handler); }
    void SetTargetChangedHandler(Action<const RoomPlayer&> handler) { _targetChanged = std::move(handler); }

    // --- Watching ---

    /// Begins with the first living team-mate, as soon as one is there.
    void StartSpectating();
    void Next() { Switch(1); }
    void Previous() { Switch(-1); }
    /// Does nothing when nobody is watched or waited for.
    void CancelSpectatorMode();
    /// Lets go of the present target only.
    void UnbindPlayer();

    // --- What happens to the others ---

    void OnRemotePlayerInstantiated(const PlayerRef& player) override;
    void OnPlayerLeft(const RoomPlayer& player) override;
    void OnRemotePlayerDestroyed(const PlayerRef& player) override;
    void OnHitEvent(const Player::Hit::HitRecord& hit) override;

  protected:
    void WhenDestroyed() override;

  private:
    /// InvalidOperationError before SetCameras.
    void EnsureCameras() const;
    void RebuildCandidates();
    void Switch(int step);
    void SetTarget(const RoomPlayer& player);
    Routine KillCameraRoutine(RoomPlayer victim, RoomPlayer killer);
    /// It would go on to move the camera.
    void EndDeath();

    Ref<Camera> _fpsCamera, _mainCamera;
    Ref<Effects::KillCamera> _killCamera;

    bool _isSpectating = false;
    bool _isWaiting = false;  // for somebody to watch
    /// By actor number. Who dies drops out; who comes later is among them when nobody else is left.
    RoomPlayers _candidates;
    int _index = -1;  // of the target when he was chosen
    RoomPlayer _target;
    PlayerRef _character;  // his; the cameras follow it
    RoutineHandle _deathRoutine;

    Action<bool> _modeChanged;
    Action<> _cancelled;
    Action<const RoomPlayer&> _targetChanged;
};

}  // namespace Vornhelm::Tarnwick::Game
