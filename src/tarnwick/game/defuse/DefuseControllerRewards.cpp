#include <algorithm>

#include "tarnwick/core/Log.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/defuse/DefuseController.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/weapons/WeaponResources.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

using Inventory::WeaponId;
using Inventory::WeaponResources;

FIELDS(DefuseSoundEvents, _ctWin, _trWin, _bombHasBeenPlanted, _bombHasBeenDefused, _plantingTheBomb,
       _defusingTheBomb)
FIELDS(DefuseAudioClips, _ctWin, _trWin, _bombHasBeenPlanted, _bombHasBeenDefused, _plantingTheBomb,
       _defusingTheBomb)
FIELDS(DefuseGunTypeReward, _gunType, _rewardMoney)
FIELDS(WeaponIdReward, _weaponId, _rewardMoney)

void DefuseController::LoadWeaponParameters() {
    GameController::LoadWeaponParameters();
    for (const DefuseGunTypeReward& reward : _gunTypeRewards) {
        _gunCategoryMoney.Set(reward._gunType, reward._rewardMoney);
    }
    for (const WeaponIdReward& reward : _weaponIdRewards) {
        _weaponMoney.Set(reward._weaponId, reward._rewardMoney);
    }
}

// --- Money ---

void DefuseController::AddMoney(int amount) {
    const RoomPlayer& player = GetLocalRoomPlayer();
    PlayerProps::SetMoney(player, std::min(_maxMoney, PlayerProps::GetMoney(player) + amount));
}

bool DefuseController::CanBuyWeapon(const Inventory::WeaponParameters& weapon) const {
    return PlayerProps::GetMoney(GetLocalRoomPlayer()) >= weapon.Cost();
}
void DefuseController::BuyWeapon(const Inventory::WeaponParameters& weapon) {
    PlayerProps::AddMoney(GetLocalRoomPlayer(), -weapon.Cost());
    GameController::BuyWeapon(weapon);
}

int DefuseController::GetKillReward(const Inventory::WeaponParameters& weapon) const {
    if (const int* const money = _weaponMoney.Find(weapon.Id())) return *money;
    // Knives have no category, so each needs a reward of its own.
    const auto category = Inventory::WeaponIdExtension::GetGunCategory(weapon.Id());
    if (const int* const money = _gunCategoryMoney.Find(category)) return *money;
    Log::Of<DefuseController>().Error(Format("there is no reward for a kill with {0}", weapon.Id()));
    return 0;
}

void DefuseController::PayStartMoney(bool isFirstRound) {
    const RoomPlayer& player = GetLocalRoomPlayer();
    // Every finished round pays something, so players without money have joined late, and could not buy
    // anything otherwise.
    if (isFirstRound || PlayerProps::GetMoney(player) == 0) PlayerProps::SetMoney(player, _startMoney);
}

void DefuseController::PayRoundReward(Team winners) {
    if (winners == LocalTeam()) {
        AddMoney(_winTeamReward);
    } else {
        // Includes this round; 0 for players without a team.
        const int losses = RoomProps::GetConsecutiveLosses(RoomService::CurrentRoom(), LocalTeam());
        AddMoney(std::min(_lossReward + (losses - 1) * _consecutiveLossReward, _maxLossReward));
    }
    PlaySoundEvent(winners == Team::Tr ? _defuseSoundEvents._trWin : _defuseSoundEvents._ctWin);
}

// --- Points ---

void DefuseController::AddReward(int money, int points) {
    AddMoney(money);
    PlayerProps::AddScore(GetLocalRoomPlayer(), points);
}

void DefuseController::OnPlayerKilled(const HitRecord& hit) {
    // The bomb's victims appear as their own killers.
    if (hit.WeaponParameters->Id() == WeaponId::Bomb) return;
    GameController::OnPlayerKilled(hit);
    PlayerProps::AddRoundKill(GetLocalRoomPlayer());
    AddReward(GetKillReward(*hit.WeaponParameters), _killPoints);
}

void DefuseController::OnPlayerAssist(const HitRecord& hit) {
    GameController::OnPlayerAssist(hit);
    PlayerProps::AddRoundAssist(GetLocalRoomPlayer());
    PlayerProps::AddScore(GetLocalRoomPlayer(), _assistancePoints);
}

void DefuseController::OnLocalPlayerSuicide() {
    GameController::OnLocalPlayerSuicide();
    PlayerProps::AddScore(GetLocalRoomPlayer(), _suicidePoints);
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
