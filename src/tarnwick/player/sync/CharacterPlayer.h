#pragma once

#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/player/sync/ObjectPlayer.h"
#include "tarnwick/player/sync/PlayerInterpolator.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

/// Shows another player. With the first snapshot of a life that it can show, the player is there.
class CharacterPlayer : public Networking::ObjectPlayer<PlayerSnapshot>,
                        public Tarnwick::Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(CharacterPlayer, Component)

  public:
    // --- For NetworkController: once for each object, at the beginning of a life, at its end ---

    void BindPlayer();
    void ResetVisibility();
    void OnReturnToPool();

    void OnOcclusionBecameVisible() override;
    /// Who comes into view stands right at once.
    void OnOcclusionPostBecameVisible() override { Refresh(); }
    void OnOcclusionBecameInvisible() override;

  protected:
    SnapshotInterpolator<PlayerSnapshot>& GetInterpolator() override { return _interpolator; }
    void SetSnapshot(const SnapshotRef& snapshot) override;
    void Pass(const SnapshotRef& snapshot) override;

  private:
    void Show(const SnapshotRef& snapshot);

    PlayerInterpolator _interpolator;
    Ref<PlayerController> _player;
    bool _isStarted = false;  // this life has been announced
};

}  // namespace Vornhelm::Tarnwick::Player
