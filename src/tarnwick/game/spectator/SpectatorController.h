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

/// Lets a dead player watch living teammates through their eyes. When the one being watched is killed, the
/// camera stays with the body for a moment and then moves on to the next.
class SpectatorController : public RoomBehavior,
                            public Player::PlayerEventsListener,
                            public Player::Hit::HitEventsListener {
    REFLECTED(SpectatorController, RoomBehavior)

  public:
    // --- Set-up: once, before anything else ---

    /// Throws MissingComponentException if the main camera has no KillCamera.
    void SetCameras(const Ref<Camera>& fpsCamera, const Ref<Camera>& mainCamera);
    /// Called with true when spectating has begun, and with false when it has ended.
    void SetModeChangedHandler(Action<bool> handler) { _modeChanged = std::move(handler); }
    /// Called when spectating has ended because nobody is left to watch.
    void SetCancelledHandler(Action<> handler) { _cancelled = std::move(handler); }
    void SetTargetChangedHandler(Action<const RoomPlayer&> handler) { _targetChanged = std::move(handler); }

    // --- Spectating ---

    /// Starts with the first living teammate, as soon as there is one.
    void StartSpectating();
    void Next() { Switch(1); }
    void Previous() { Switch(-1); }
    /// Does nothing if nobody is being watched or waited for.
    void CancelSpectatorMode();
    /// Only releases the current target.
    void UnbindPlayer();

    // --- Events of other players ---

    void OnRemotePlayerInstantiated(const PlayerRef& player) override;
    void OnPlayerLeft(const RoomPlayer& player) override;
    void OnRemotePlayerDestroyed(const PlayerRef& player) override;
    void OnHitEvent(const Player::Hit::HitRecord& hit) override;

  protected:
    void WhenDestroyed() override;

  private:
    /// Throws InvalidOperationError before SetCameras.
    void EnsureCameras() const;
    void RebuildCandidates();
    void Switch(int step);
    void SetTarget(const RoomPlayer& player);
    Routine KillCameraRoutine(RoomPlayer victim, RoomPlayer killer);
    /// Stops the death camera, which would otherwise keep moving the camera.
    void EndDeathSequence();

    Ref<Camera> _fpsCamera, _mainCamera;
    Ref<Effects::KillCamera> _killCamera;

    bool _isSpectating = false;
    bool _isWaiting = false;  // for somebody to watch
    /// Ordered by actor number. Dead players are removed at the next switch. Players are only added when
    /// somebody leaves the room, or when no candidate is left.
    RoomPlayers _candidates;
    int _index = -1;  // of the target when it was selected
    RoomPlayer _target;
    PlayerRef _character;  // the target's character, which the cameras follow
    RoutineHandle _deathRoutine;

    Action<bool> _modeChanged;
    Action<> _cancelled;
    Action<const RoomPlayer&> _targetChanged;
};

}  // namespace Vornhelm::Tarnwick::Game
