#include "tarnwick/weapons/Controller.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/weapons/model/WeaponMap.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(Controller)

namespace {

template <class T>
const Ref<T>& Require(const Ref<T>& reference, const Component& component, const char* what) {
    if (reference.IsEmpty()) throw InvalidOperationError(component.ToText() + " has no " + what);
    return reference;
}

}  // namespace

void Controller::Setup(const WeaponAssets& assets) {
    _parameters = assets.Parameters();
    _weaponMap = ComponentExtensions::GetRequiredComponent<Inventory::WeaponMap>(GetObject());
}

void Controller::SetViewMode(Player::ViewMode viewMode) {
    if (viewMode == Player::ViewMode::None) throw ArgumentError("a weapon needs a view mode");
    _viewMode = viewMode;
}

void Controller::OnReturnToPool() {
    _viewMode = {};
    _skinId = {};
    _bipedMap = {};
    _playerTransform = {};
}

Player::ViewMode Controller::ViewMode() const {
    if (_viewMode == Player::ViewMode::None) throw InvalidOperationError(ToText() + " belongs to no player");
    return _viewMode;
}
Ref<WeaponMap> Controller::WeaponMap() const {
    return Require(_weaponMap, *this, "weapon map");
}
Ref<Player::BipedMap> Controller::BipedMap() const {
    return Require(_bipedMap, *this, "biped map");
}
Ref<Transform> Controller::PlayerTransform() const {
    return Require(_playerTransform, *this, "holder");
}

}  // namespace Vornhelm::Tarnwick::Inventory
