#include "tarnwick/game/armsrace/ArmsRaceNextWeaponIndicator.h"

#include "tarnwick/game/armsrace/ArmsRaceController.h"
#include "tarnwick/game/armsrace/ArmsRaceProps.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

FIELDS(ArmsRaceKillMarker, _image, _activeColor, _inactiveColor)
FIELDS(ArmsRaceNextWeaponIndicator, _marker, _imageWeapon, _fieldLevel)

void ArmsRaceNextWeaponIndicator::WhenCreated() {
    _markerPool.emplace(_marker, ArmsRaceController::MaxWeaponScore);
    Hide();
}

void ArmsRaceNextWeaponIndicator::SetPlayer(const Ref<Player::PlayerController>& player) {
    if (!player) Hide();
}

void ArmsRaceNextWeaponIndicator::Refresh(const Ref<Player::PlayerController>& player) {
    const std::vector<ArmsRaceWeapon>& ladder = _controller->Weapons();
    const auto level = size_t(ArmsRaceProps::GetLevel(player->RoomPlayer()));
    // A player who falls back from the last weapon has a next one again.
    SetShown(level + 1 < ladder.size());
    if (!IsShown()) return;

    const int kills = ArmsRaceProps::GetWeaponKills(player->RoomPlayer());
    const ArmsRaceWeapon& weapon = ladder[level];
    if (kills == _shownKills && weapon.Id() == _shownWeaponId) return;
    _shownKills = kills;
    _shownWeaponId = weapon.Id();
    _fieldLevel->SetText(Engine::ToText(level + 1));
    _imageWeapon->SetSprite(_controller->GetWeaponParameters(ladder[level + 1].Id())->Sprites().Glow());
    // The markers fill up from the right.
    int missing = weapon.Score() - kills;
    for (const auto& marker : _markerPool->Take(weapon.Score())) marker->SetFilled(missing-- <= 0);
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
