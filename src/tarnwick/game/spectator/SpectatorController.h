#pragma once

#include "tarnwick/room/RoomCallbacks.h"

namespace Engine {
class Camera;
}

namespace Vornhelm::Tarnwick::Game {

/// Lets a dead player watch his living team-mates through their eyes.
class SpectatorController : public RoomBehavior {
    REFLECTED(SpectatorController, RoomBehavior)

  public:
    // --- Set-up: once, before anything else ---

    void SetCameras(const Ref<Camera>& fpsCamera, const Ref<Camera>& mainCamera);
    /// It has begun (true) or ended.
    void SetModeChangedHandler(Action<bool> handler) { _modeChanged = std::move(handler); }
    /// It has ended because nobody is left whom one could watch.
    void SetCancelledHandler(Action<> handler) { _cancelled = std::move(handler); }
    void SetTargetChangedHandler(Action<const RoomPlayer&> handler) { _targetChanged = std::move(handler); }

    // --- Watching ---

    void StartSpectating();
    void Next();
    void Previous();
    /// Does nothing when nobody is watched.
    void CancelSpectatorMode();
    /// Lets go of the present target only.
    void UnbindPlayer();

  private:
    Action<bool> _modeChanged;
    Action<> _cancelled;
    Action<const RoomPlayer&> _targetChanged;
};

}  // namespace Vornhelm::Tarnwick::Game
