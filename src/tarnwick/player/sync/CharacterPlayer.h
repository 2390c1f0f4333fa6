#pragma once

#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/player/sync/ObjectPlayer.h"
#include "tarnwick/player/sync/PlayerInterpolator.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

/// Shows another player, who appears with the first snapshot of a life that can be shown.
class CharacterPlayer : public Networking::ObjectPlayer<PlayerSnapshot>,
                        public Tarnwick::Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(CharacterPlayer, Component)

  public:
    // --- For NetworkController: once for each object, at the start of a life, at its end ---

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
