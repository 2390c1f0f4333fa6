#pragma once

#include "tarnwick/game/GameController.h"

namespace Vornhelm::Tarnwick::Game::Deathmatch {

/// Paths of sound events.
struct DeathmatchSoundEvents {
    RECORD(DeathmatchSoundEvents)
    const std::string& KillSound() const { return _killSound; }

    std::string _killSound = "Match/Kill";  // the local player has killed somebody
};

/// Two teams fight for some minutes, and players respawn after a few seconds. Each kill is a point for the
/// killer's team. Weapons are free, and players respawn with those that they have chosen.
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

    // --- Spawning ---
    void InstantiatePlayer(Team team, const SpawnPoint& spawnPoint) override;
    void OnLocalPlayerInstantiated(const PlayerRef& player) override;
    void OnLocalPlayerDestroyed(const PlayerRef& player) override;
    /// Ends the spawn protection when the player moves, jumps or fires.
    void OnPlayerInput(const Player::PlayerInputSnapshot& input) override;

    // --- Kills, deaths and team scores ---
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
    /// Does nothing unless this client is master and the match is running.
    void WriteTeamScores();
    void RefreshTeamScores();

    // --- Duration of each state, in seconds ---
    float _warmupDuration = 15;
    float _startingDuration = 5;
    float _deathMatchDuration = 420;
    float _winnersDuration = 6;
    float _statisticsDuration = 8;
    float _levelUpDuration = 8;

    // --- Spawning, in seconds ---
    float _respawnTime = 3;          // from when the killer is shown; after a suicide, from the death
    float _weaponBuyDuration = 15;   // after spawning
    float _untouchableDuration = 4;  // after spawning

    Inventory::WeaponId _defaultPistolId = Inventory::WeaponId::G22;
    DeathmatchSoundEvents _deathmatchSoundEvents;

    // The weapons that the player carries in each life.
    std::optional<Inventory::WeaponId> _primaryWeaponId, _pistolWeaponId;
    RoutineHandle _buyTimeRoutine;

    /// The score of each team. Only the master client writes it into the room, but all clients count it, so
    /// that no points are lost when the master disconnects and another client takes over.
    OrderedMap<Team, int> _teamScores{{Team::Ct, 0}, {Team::Tr, 0}};
};

}  // namespace Vornhelm::Tarnwick::Game::Deathmatch
