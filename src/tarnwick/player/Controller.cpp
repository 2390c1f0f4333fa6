#include "tarnwick/player/Controller.h"

#include "tarnwick/player/BipedMap.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(Controller)

void Controller::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    _bipedMap = map;
}

void Controller::SetViewMode(Player::ViewMode viewMode) {
    if (viewMode == Player::ViewMode::None) throw ArgumentError(Name() + " cannot have the view mode None");
    _viewMode = viewMode;
}

void Controller::SetTeam(Game::Team team) {
    _team = team;
}

void Controller::PostInitialize() {
    _roomPlayer = NetworkView()->Owner();
    RoomPlayer();  // throws if the player has no owner
    _isInitialized = true;
}

void Controller::OnReturnToPool() {
    _viewMode = Player::ViewMode::None;
    _team = Game::Team::None;
    _bipedMap = nullptr;
    _roomPlayer = nullptr;
    _isInitialized = false;
}

Player::ViewMode Controller::ViewMode() const {
    if (_viewMode == Player::ViewMode::None) throw InvalidOperationError(Name() + " has no view mode now");
    return _viewMode;
}
Ref<Player::BipedMap> Controller::BipedMap() const {
    if (_bipedMap.IsEmpty()) throw InvalidOperationError(Name() + " has no model now");
    return _bipedMap;
}
Game::Team Controller::Team() const {
    if (_team == Game::Team::None) throw InvalidOperationError(Name() + " has no team now");
    return _team;
}
const Tarnwick::RoomPlayer& Controller::RoomPlayer() const {
    if (!_roomPlayer) throw InvalidOperationError(Name() + " has no owner now");
    return _roomPlayer;
}

}  // namespace Vornhelm::Tarnwick::Player
