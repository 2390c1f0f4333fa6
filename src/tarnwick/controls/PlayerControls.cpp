#include "tarnwick/controls/PlayerControls.h"

#include "tarnwick/core/ScenePrefab.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/player/PlayerInputSnapshot.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(PlayerControls, _sourceType)

Routine PlayerControls::RunTransformRoutine(Ref<Transform> parent) {
    if (_instance) throw InvalidOperationError("the player has his controls already");
    co_yield ScenePrefab::Instance()->LoadRoutine<PlayerControls>(SectionNames::Controls);
    _instance = ScenePrefab::Instance()->TakeComponent<PlayerControls>(parent, true);
}
void PlayerControls::SetSourceType(InputSourceType type) {
    _sourceType = type;
}
void PlayerControls::ApplySettings(std::shared_ptr<Settings::ControlsSettings> settings) {}
void PlayerControls::SetPlayer(const Ref<Player::PlayerController>& player) {
    _player = player;
}
Player::PlayerInputSnapshot PlayerControls::ReadInput() {
    throw NotImplementedError("PlayerControls::ReadInput");
}
Player::PlayerInputSnapshot PlayerControls::TouchInput() const {
    throw NotImplementedError("PlayerControls::TouchInput");
}
Player::PlayerInputSnapshot PlayerControls::KeyboardInput() const {
    throw NotImplementedError("PlayerControls::KeyboardInput");
}
void PlayerControls::WhenDestroyed() {}

}  // namespace Vornhelm::Tarnwick::Controls
