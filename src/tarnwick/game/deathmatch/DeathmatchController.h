#pragma once

#include "tarnwick/game/GameController.h"

namespace Vornhelm::Tarnwick::Game::Deathmatch {

/// Sound events, by their paths.
struct DeathmatchSoundEvents {
    RECORD(DeathmatchSoundEvents)
    const std::string& KillSound() const { return _killSound; }

    std::string _killSound = "Match/Kill";  // the player has killed somebody
};

/// Two teams shoot each other for some minutes, and come back after a few seconds. Each kill is a point for
/// the killer's team. Weapons cost nothing; what a player chooses he gets again in each life.
class DeathmatchController : public GameController {
    REFLECTED(DeathmatchController, GameController)

  public:
    bool HasWeaponBuy() const override { return true; }
    bool IsWeaponBuyOpen() const override;
    bool CanBuyWeapon(const Inventory::WeaponParameters& weapon) const override { return true; }
    void BuyWeapon(const Inventory::WeaponParameters& weapon) override;

  protected:
    // --- Set-up ---
    void SetupManagers() override;
    void SetupSounds() override;
    void SetupViews() override;
    bool UsesWeaponDrops() const override { return false; }
    State::GameStateFactory CreateStateFactory() override;
    void SetupStateMachine(State::GameStateMachine& machine) override;
    void OnStateMachineStarted() override;

    // --- A life ---
    void InstantiatePlayer(Team team, const SpawnPoint& spawnPoint) override;
    void OnLocalPlayerInstantiated(const PlayerRef& player) override;
    void OnLocalPlayerDestroyed(const PlayerRef& player) override;
    /// Who does something is no longer protected; looking around is nothing.
    void OnPlayerInput(const Player::PlayerInputSnapshot& input) override;

    // --- Kills and deaths ---
    void OnPlayerKilled(const HitRecord& hit) override;
    void OnOtherPlayerKill(const HitRecord& hit) override;
    Routine CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) override;
    Routine CreateSuicideRoutine() override;
    void OnTeamScoreChanged(Team team) override { RefreshTeamScores(); }
    void OnMasterClientSwitched(const RoomPlayer& newMaster) override { WriteTeamScores(); }

  private:
    Inventory::WeaponId PistolId() const { return _pistolWeaponId.value_or(_defaultPistolId); }
    Inventory::WeaponId PrimaryId();
    Routine BuyTimeRoutine();
    float BuyTimeLeft() const;

    void AddTeamScoreForKill(const HitRecord& hit);
    /// On the master client only.
    void WriteTeamScores();
    void RefreshTeamScores();

    // --- How long each state lasts, in seconds ---
    float _warmupDuration = 15;
    float _startingDuration = 5;
    float _deathMatchDuration = 420;
    float _winnersDuration = 6;
    float _statisticsDuration = 8;
    float _levelUpDuration = 8;

    // --- A life, in seconds ---
    float _respawnTime = 3;          // after the look at the killer
    float _weaponBuyDuration = 15;   // from the spawn on
    float _untouchableDuration = 4;  // from the spawn on

    Inventory::WeaponId _defaultPistolId = Inventory::WeaponId::G22;
    DeathmatchSoundEvents _deathmatchSoundEvents;

    // What the player carries in each life.
    std::optional<Inventory::WeaponId> _primaryWeaponId, _pistolWeaponId;
    RoutineHandle _buyTimeRoutine;

    /// What each client has counted, by team. Only the master client's count gets into the room, so nothing
    /// is missing when it is lost and another one takes over.
    OrderedMap<Team, int> _teamScores{{Team::Ct, 0}, {Team::Tr, 0}};
};

}  // namespace Vornhelm::Tarnwick::Game::Deathmatch
