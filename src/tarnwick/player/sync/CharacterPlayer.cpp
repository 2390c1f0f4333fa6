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
    _isStarted = false;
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
        // It would be tried again in each frame, until he sends another one.
        Clear();
        RoomService::Client().RecordError(Name() + " cannot be shown: " + Describe(std::current_exception()));
    }
}

void CharacterPlayer::Pass(const SnapshotRef& snapshot) {
    _player->MovementController()->AddEvents(snapshot->Movement->Events);
    _player->WeaponryController()->AddEvents(*snapshot->Weaponry);
}

void CharacterPlayer::Show(const SnapshotRef& snapshot) {
    if (!_isStarted) {
        _isStarted = true;
        _player->PostInitialize();
        // Had he been seen, he would have been shown in the call above.
        if (_interpolator.Visibility() != OcclusionState::Invisible) return;
    }
    // Who has lost his connection while he ran would be heard running on the spot.
    if (IsSilent()) snapshot->Movement->Velocity = Vector3::Zero;
    _player->SetSnapshot(snapshot);
}

}  // namespace Vornhelm::Tarnwick::Player
