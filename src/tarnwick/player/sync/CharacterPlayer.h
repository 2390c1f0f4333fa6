#pragma once

#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/player/sync/ObjectPlayer.h"
#include "tarnwick/player/sync/PlayerInterpolator.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

/// Shows another player, who appears with the first snapshot of each life.
class CharacterPlayer : public Networking::ObjectPlayer<PlayerSnapshot>,
                        public Tarnwick::Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(CharacterPlayer, Component)

  public:
    /// NetworkController calls this once for each object, and the next two when a life starts and ends.
    void BindPlayer();
    void ResetVisibility();
    void OnReturnToPool();

    void OnOcclusionBecameVisible() override;
    /// Players who come into view must be in the right place at once.
    void OnOcclusionPostBecameVisible() override { Refresh(); }
    void OnOcclusionBecameInvisible() override;

  protected:
    SnapshotInterpolator<PlayerSnapshot>& GetInterpolator() override { return _interpolator; }
    void SetSnapshot(const SnapshotRef& snapshot) override;
    void OnSnapshotSkipped(const SnapshotRef& snapshot) override;

  private:
    void Show(const SnapshotRef& snapshot);

    PlayerInterpolator _interpolator;
    Ref<PlayerController> _player;
    bool _isPostInitialized = false;  // PostInitialize has been called in this life
};

}  // namespace Vornhelm::Tarnwick::Player
