#include "tarnwick/player/sync/CharacterPlayer.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(CharacterPlayer)

using Tarnwick::Occlusion::Dynamic::OcclusionState;

void CharacterPlayer::BindPlayer() {
    _player = GetComponent<PlayerController>();
}
void CharacterPlayer::ResetVisibility() {
    _interpolator.SetVisibility(OcclusionState::Visible);
}
void CharacterPlayer::OnReturnToPool() {
    Clear();
    _isPostInitialized = false;
}

void CharacterPlayer::OnOcclusionBecameVisible() {
    _interpolator.SetVisibility(OcclusionState::Visible);
}
void CharacterPlayer::OnOcclusionBecameInvisible() {
    _interpolator.SetVisibility(OcclusionState::Invisible);
}

void CharacterPlayer::SetSnapshot(const SnapshotRef& snapshot) {
    try {
        Show(snapshot);
    } catch (...) {
        // Otherwise the same snapshot would fail again in each frame until another one arrives.
        Clear();
        RoomService::Client().RecordError(Name() + " cannot be shown: " + Describe(std::current_exception()));
    }
}

void CharacterPlayer::OnSnapshotSkipped(const SnapshotRef& snapshot) {
    _player->MovementController()->AddEvents(snapshot->Movement->Events);
    _player->WeaponryController()->AddEvents(*snapshot->Weaponry);
}

void CharacterPlayer::Show(const SnapshotRef& snapshot) {
    if (!_isPostInitialized) {
        _isPostInitialized = true;
        _player->PostInitialize();
        // A visible player has already been shown during the call above.
        if (_interpolator.Visibility() != OcclusionState::Invisible) return;
    }
    // A player who has lost the connection while running would be heard running on the spot.
    if (IsStale()) snapshot->Movement->Velocity = Vector3::Zero;
    _player->SetSnapshot(snapshot);
}

}  // namespace Vornhelm::Tarnwick::Player
