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

/// A step on the weapon ladder: a weapon, and the number of kills that it requires.
struct ArmsRaceWeapon {
    RECORD(ArmsRaceWeapon)
    int Score() const { return _score; }
    Inventory::WeaponId Id() const { return _id; }

    Inventory::WeaponId _id{};
    int _score = 1;  // 1 to ArmsRaceController::MaxWeaponScore
};

/// Paths of sound events.
struct ArmsRaceSoundEvents {
    RECORD(ArmsRaceSoundEvents)
    const std::string& KillSound() const { return _killSound; }

    std::string _killSound;  // the player has made a kill that counts
};

struct ArmsRaceAudioClips {
    RECORD(ArmsRaceAudioClips)
    const AssetRef<AudioClip>& LevelUpClip() const { return _levelUpClip; }

    AssetRef<AudioClip> _levelUpClip;  // the player has moved up
};

/// Everybody climbs the same ladder of weapons: each weapon requires some kills before the next one comes,
/// and the first player to finish the last one wins. A kill with the knife always brings the next weapon. So
/// does killing the other team's leader, unless the killer leads their own team. Players who are killed with
/// a knife, or who kill themselves, fall back by one.
///
/// Each client counts its own player's kills, and tells everybody when the player's level changes.
class ArmsRaceController : public GameController {
    REFLECTED(ArmsRaceController, GameController)

  public:
    /// The number of kills with one weapon that the display has room for.
    static constexpr int MaxWeaponScore = 8;

    /// The ladder, starting with the first weapon. A player's level is the index of their weapon.
    const std::vector<ArmsRaceWeapon>& Weapons() const { return _weapons; }
    int LadderLength() const { return int(_weapons.size()); }

    /// The value of a kill.
    enum class KillValue {
        Worthless,  // neither with the weapon of the player's level nor with the knife
        Counts,
        BringsLevel,
    };
    /// Counts a kill by the player with that weapon, while `rung` was the player's step on the ladder.
    static KillValue CountKill(const RoomPlayer& player, const ArmsRaceWeapon& rung,
                               Inventory::WeaponId weapon, bool isLeaderKilled);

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

    // --- Spawning ---
    void InstantiatePlayer(Team team, const SpawnPoint& spawnPoint) override;
    void OnLocalPlayerInstantiated(const PlayerRef& player) override;
    void OnRemotePlayerInstantiated(const PlayerRef& player) override;
    void OnRemotePlayerDestroyed(const PlayerRef& player) override;

    // --- Kills and deaths ---
    void OnPlayerKilled(const HitRecord& hit) override;
    Routine CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) override;
    Routine CreateSuicideRoutine() override;

    // --- Players who change teams or leave ---
    void OnPlayerTeamChanged(const RoomPlayer& player) override;
    void OnPlayerLeft(const RoomPlayer& player) override;

  private:
    // --- Levels ---

    /// Called when a player has reached a new level.
    void OnLevelUp(const RoomPlayer& player);
    void OnLevelDown(const RoomPlayer& player);
    /// Gives the local player the weapon of their level, and nothing else except the knife.
    void GiveLevelWeapon();
    Routine RespawnRoutine();

    // --- Leaders: the best player of each team, as soon as that player has moved up at all ---

    static RoomPlayer FindLeader(Team team);
    /// Returns the other team's leader, or null if the local player leads their own team.
    static RoomPlayer FindChasedLeader();
    /// Highlights that leader, including parts behind a wall, unless the leader is completely hidden. Called
    /// whenever the leader or their character may have changed.
    void RefreshHighlight();

    // --- Duration of each state, in seconds ---
    float _warmupDuration = 15;
    float _startingDuration = 5;
    float _winnersDuration = 6;
    float _statisticsDuration = 8;
    float _levelUpTime = 8;

    // --- Spawning, in seconds ---
    float _respawnTime = 2;      // from when the killer is shown; after a suicide, from the death
    float _untouchableTime = 3;  // after spawning

    std::vector<ArmsRaceWeapon> _weapons;
    AssetRef<Sprite> _leaderSprite;
    ArmsRaceSoundEvents _armsRaceSoundEvents;
    ArmsRaceAudioClips _audioClips;

    Ref<Effects::HighlightEffect> _highlightEffect;
    Ref<ArmsRaceLevelUpIndicator> _levelUpIndicator;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
