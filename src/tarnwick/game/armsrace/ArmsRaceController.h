#pragma once

#include "tarnwick/game/GameController.h"

namespace Engine {
class Sprite;
}
namespace Vornhelm::Tarnwick::Effects {
class HighlightEffect;
}

namespace Vornhelm::Tarnwick::Game::ArmsRace {

class ArmsRaceLevelUpIndicator;

/// A rung of the ladder: a weapon, and how many kills it has to make.
struct ArmsRaceWeapon {
    RECORD(ArmsRaceWeapon)
    int Score() const { return _score; }
    Inventory::WeaponId Id() const { return _id; }

    Inventory::WeaponId _id{};
    int _score = 1;  // 1 to ArmsRaceController::MaxWeaponScore
};

/// Sound events, by their paths.
struct ArmsRaceSoundEvents {
    RECORD(ArmsRaceSoundEvents)
    const std::string& KillSound() const { return _killSound; }

    std::string _killSound;  // the player has made a kill that counts
};

struct ArmsRaceAudioClips {
    RECORD(ArmsRaceAudioClips)
    const AssetRef<AudioClip>& LevelUpClip() const { return _levelUpClip; }

    AssetRef<AudioClip> _levelUpClip;  // the player has a new weapon
};

/// Everybody climbs the same ladder of weapons: each has to make some kills before the next one comes, and
/// who has used them all wins. A knife, and the other team's leader as a victim, always bring the next
/// weapon. Who dies by a knife or by himself falls back by one.
///
/// Each client counts the kills of its own player, and tells all when he has another level.
class ArmsRaceController : public GameController {
    REFLECTED(ArmsRaceController, GameController)

  public:
    /// So many kills of one weapon the display has room for.
    static constexpr int MaxWeaponScore = 8;

    /// The ladder, the first weapon first. A player's level is the place of his weapon in it.
    const std::vector<ArmsRaceWeapon>& Weapons() const { return _weapons; }
    int LadderLength() const { return int(_weapons.size()); }

    /// What a kill is worth.
    enum class Kill {
        Worthless,  // not with the weapon of his level
        Counts,
        BringsLevel,
    };
    /// The player has killed with that weapon, while that rung of the ladder was his.
    static Kill CountKill(const RoomPlayer& player, const ArmsRaceWeapon& rung, Inventory::WeaponId weapon,
                          bool isLeaderKilled);

    std::shared_ptr<const PlayerRowComparer> CreatePlayerComparer() const override;
    bool HasWeaponBuy() const override { return false; }
    bool IsWeaponBuyOpen() const override { return false; }
    bool CanBuyWeapon(const Inventory::WeaponParameters& weapon) const override { return false; }

  protected:
    // --- Set-up ---
    void SetupCameras() override;
    void SetupManagers() override;
    void RegisterNetworkObjects(NetworkObjectPool& pool) override;
    void SetupSounds() override;
    void SetupViews() override;
    std::vector<Ref<Tarnwick::Controls::IHudComponent>> GetHudComponents() const override;
    Routine SceneObjectsRoutine() override;
    bool UsesWeaponDrops() const override { return false; }
    State::GameStateFactory CreateStateFactory() override;
    void SetupStateMachine(State::GameStateMachine& machine) override;

    // --- A life ---
    void InstantiatePlayer(Team team, const SpawnPoint& spawnPoint) override;
    void OnLocalPlayerInstantiated(const PlayerRef& player) override;
    void OnRemotePlayerInstantiated(const PlayerRef& player) override;
    void OnRemotePlayerDestroyed(const PlayerRef& player) override;

    // --- Kills and deaths ---
    void OnPlayerKilled(const HitRecord& hit) override;
    Routine CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) override;
    Routine CreateSuicideRoutine() override;

    // --- Others who go over to the other side, or leave ---
    void OnPlayerTeamChanged(const RoomPlayer& player) override;
    void OnPlayerLeft(const RoomPlayer& player) override;

  private:
    // --- Climbing ---

    /// Somebody has a new level.
    void OnLevelUp(const RoomPlayer& player);
    void OnLevelDown(const RoomPlayer& player);
    /// The weapon of his level, and nothing else but a knife.
    void GiveLevelWeapon();
    Routine RespawnRoutine();

    // --- Leaders: the best player of a team, once he has moved up at all ---

    static RoomPlayer FindLeader(Team team);
    /// Of the other team; none for who leads his own.
    static RoomPlayer FindChasedLeader();
    /// That leader shows through walls. After each change of level or team, and when somebody comes or goes.
    void RefreshHighlight();

    // --- How long each state lasts, in seconds ---
    float _warmupDuration = 15;
    float _startingDuration = 5;
    float _winnersDuration = 6;
    float _statisticsDuration = 8;
    float _levelUpTime = 8;

    // --- A life, in seconds ---
    float _respawnTime = 2;      // after the look at the killer
    float _untouchableTime = 3;  // from the spawn on

    std::vector<ArmsRaceWeapon> _weapons;
    AssetRef<Sprite> _leaderSprite;
    ArmsRaceSoundEvents _armsRaceSoundEvents;
    ArmsRaceAudioClips _audioClips;

    Ref<Effects::HighlightEffect> _highlightEffect;
    Ref<ArmsRaceLevelUpIndicator> _levelUpIndicator;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
