#pragma once

#include "engine/audio/AudioClip.h"
#include "tarnwick/inventory/WeaponId.h"

/// What the mode's asset says about sounds and rewards.
namespace Vornhelm::Tarnwick::Game::Defuse {

/// Sound events, by their paths.
struct DefuseSoundEvents {
    RECORD(DefuseSoundEvents)
    std::string _ctWin, _trWin;  // who has won a round
    std::string _bombHasBeenPlanted, _bombHasBeenDefused;
    std::string _plantingTheBomb, _defusingTheBomb;  // only for who does it
};

/// The same sounds as clips. A round ends when the news of the defused bomb has been heard to its end.
struct DefuseAudioClips {
    RECORD(DefuseAudioClips)
    AssetRef<AudioClip> _ctWin, _trWin;
    AssetRef<AudioClip> _bombHasBeenPlanted, _bombHasBeenDefused;
    AssetRef<AudioClip> _plantingTheBomb, _defusingTheBomb;
};

/// What a kill brings, by the kind of gun.
struct DefuseGunTypeReward {
    RECORD(DefuseGunTypeReward)
    Inventory::GunCategory _gunType = Inventory::GunCategory::None;
    int _rewardMoney = 0;
};

/// The same for a single weapon; it goes before the kind of gun.
struct WeaponIdReward {
    RECORD(WeaponIdReward)
    Inventory::WeaponId _weaponId{};
    int _rewardMoney = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
