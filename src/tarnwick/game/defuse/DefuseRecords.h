#pragma once

#include "engine/audio/AudioClip.h"
#include "tarnwick/inventory/WeaponId.h"

/// The sounds and rewards in the mode's asset.
namespace Vornhelm::Tarnwick::Game::Defuse {

/// Paths of sound events.
struct DefuseSoundEvents {
    RECORD(DefuseSoundEvents)
    std::string _ctWin, _trWin;  // the team that has won a round
    std::string _bombHasBeenPlanted, _bombHasBeenDefused;
    std::string _plantingTheBomb, _defusingTheBomb;  // only for the player who does it
};

/// The same sounds as clips. After a defuse, the round continues until `_bombHasBeenDefused` is over.
struct DefuseAudioClips {
    RECORD(DefuseAudioClips)
    AssetRef<AudioClip> _ctWin, _trWin;
    AssetRef<AudioClip> _bombHasBeenPlanted, _bombHasBeenDefused;
    AssetRef<AudioClip> _plantingTheBomb, _defusingTheBomb;
};

/// The reward for a kill, by gun category.
struct DefuseGunTypeReward {
    RECORD(DefuseGunTypeReward)
    Inventory::GunCategory _gunType = Inventory::GunCategory::None;
    int _rewardMoney = 0;
};

/// The reward for a kill with a specific weapon. Takes precedence over the gun category.
struct WeaponIdReward {
    RECORD(WeaponIdReward)
    Inventory::WeaponId _weaponId{};
    int _rewardMoney = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
