#pragma once

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/defuse/DefuseBombDrawer.h"
#include "tarnwick/game/defuse/DefuseRecords.h"
#include "tarnwick/weapons/WeaponState.h"
#include "tarnwick/weapons/bomb/BombEventsListener.h"

namespace Vornhelm::Tarnwick::Effects {
class BombExplosionEffect;
}

namespace Vornhelm::Tarnwick::Game::Defuse {

class WeaponBuyZone;

/// Two teams play rounds in which everybody has one life. The raiders (Tr) carry a bomb to one of two sites
/// and plant it; the guards (Ct) prevent that or defuse it. Kills, the bomb and every round bring money, with
/// which players buy weapons. Survivors keep theirs. The match ends when a team has won more than half of all
/// rounds.
///
/// Money and points are implemented in DefuseControllerRewards.cpp. Each client only changes those of its own
/// player.
class DefuseController : public GameController, public Inventory::Bomb::BombEventsListener {
    REFLECTED(DefuseController, GameController)

  public:
    const std::shared_ptr<DefuseBombDrawer>& RadarBombDrawer() const { return _radarBombDrawer; }

    // --- For the states of a round ---

    float RoundStartingTime() const { return float(_roundStartingTime); }
    /// Calls PayStartMoney and respawns the local player. Survivors keep their weapons, but not the bomb.
    void OnRoundStarting();
    /// The time for buying starts with the round; before the first round, with the player's spawn.
    void StartBuyPeriod();
    /// Whether the bomb is planted, and was planted within the round's time. Then the raiders win the round
    /// unless the bomb is defused.
    bool IsBombPlantedInTime() const;
    void PayRoundReward(Team winners);
    /// Called at the start of each round. Only pays players who have not been paid for a round yet.
    void PayStartMoney(bool isFirstRound);

    // --- Buying ---

    bool HasWeaponBuy() const override { return true; }
    bool IsWeaponBuyOpen() const override { return LocalPlayer() && IsInOwnBuyZone(); }
    bool CanBuyWeapon(const Inventory::WeaponParameters& weapon) const override;
    void BuyWeapon(const Inventory::WeaponParameters& weapon) override;

  protected:
    // --- Set-up ---
    std::vector<Inventory::WeaponId> GetWeaponIds() const override;
    void LoadWeaponParameters() override;
    void SetupCameras() override;
    void SetupManagers() override;
    void RegisterNetworkObjects(NetworkObjectPool& pool) override;
    void SetupSounds() override;
    void FindLevelObjects() override;
    void SetupViews() override;
    std::vector<Ref<Tarnwick::Controls::IHudComponent>> GetHudComponents() const override;
    bool UsesWeaponDrops() const override { return true; }
    Routine SceneObjectsRoutine() override;
    State::GameStateFactory CreateStateFactory() override;
    void SetupStateMachine(State::GameStateMachine& machine) override;

    // --- The course of the match ---
    void OnStateMachineStarted() override;
    void OnStateEntered(State::IGameState& state) override;
    void OnTeamScoreChanged(Team team) override { ShowTeamScores(); }

    // --- Spawning ---
    void OnTeamChosen() override;
    void SwitchTeam() override;
    /// Only true until the round's fight begins. A client that was disconnected at the start of a round still
    /// goes through RoundStarting when it returns, so its player can join the round.
    bool CanSpawn() const override;
    void SpawnOrSpectate() override;
    void OnLocalPlayerInstantiated(const PlayerRef& player) override;

    // --- Kills and deaths ---
    void OnPlayerKilled(const HitRecord& hit) override;
    void OnPlayerAssist(const HitRecord& hit) override;
    void OnLocalPlayerSuicide() override;
    Routine CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) override;
    Routine CreateSuicideRoutine() override;
    void OnSpectatingCancelled() override;

    // --- The bomb ---
    void OnPlantOutsideSite() override;
    void OnPlanting() override;
    void OnDefusing() override;
    void OnBombPlanted(const RoomPlayer& planter, float detonationSeconds) override;
    void OnBombBeep() override;
    void OnBombExploded(const RoomPlayer& planter) override;
    void OnBombDefused(const RoomPlayer& defuser, float secondsLeft) override;

  private:
    /// Whether the round is being played: nobody can join it any more, and it is not decided yet.
    bool IsRoundInProgress() const;
    bool IsInOwnBuyZone() const;
    void ShowBombSites();
    AssetRef<Sprite> GetScoreboardIcon(const RoomPlayer& player) const;
    AssetRef<Sprite> GetRadarIcon(const RoomPlayer& player) const;

    /// Saves the player's weapons, without the bomb, for the next life.
    void SaveWeapons();
    void RestoreWeapons();
    void GiveBombToCarrier();
    void SpectateOrShowBombSite();
    /// Whether to announce what the player is doing with the bomb. Only true every few seconds: attempts to
    /// plant outside a site are reported in every frame.
    bool MayAlertAboutBomb();

    void AddMoney(int amount);
    void AddReward(int money, int points);
    int GetKillReward(const Inventory::WeaponParameters& weapon) const;

    // State durations, in seconds
    int _warmupTime = 20;
    int _startingTime = 5;
    int _roundStartingTime = 8;
    int _roundRunningTime = 105;
    int _roundEndingTime = 5;
    int _statisticsTime = 8;
    float _levelUpTime = 8;

    float _weaponBuyTime = 25;    // seconds; see StartBuyPeriod
    float _whoKillViewTime = 3;   // seconds
    float _bombAlertInteval = 3;  // minimum seconds between two alerts about the bomb
    int _roundsCount = 9;         // above 0

    // Money
    int _startMoney = 900;
    int _maxMoney = 12000;  // the most that a player can have; also what everybody gets for the warm-up
    int _winTeamReward = 3200;
    int _lossReward = 1600;            // for the first lost round
    int _consecutiveLossReward = 500;  // added for each further one in a row
    int _maxLossReward = 3100;         // the maximum
    int _bombPlantReward = 300;
    int _bombDefusedReward = 400;
    std::vector<DefuseGunTypeReward> _gunTypeRewards;  // for a kill; the last entry for a category applies
    std::vector<WeaponIdReward> _weaponIdRewards;

    // Points
    int _killPoints = 2;
    int _assistancePoints = 1;
    int _suicidePoints = -1;
    int _bombPlantPoints = 2;
    int _bombExplodesPoints = 2;  // for the player who planted it
    int _defusingBombPoints = 3;

    // Pictures and sounds
    std::shared_ptr<DefuseBombDrawer> _radarBombDrawer;
    AssetRef<Sprite> _defuseKitSprite;  // for the scoreboard; the weapons' own pictures are too wide
    AssetRef<Sprite> _bombSiteASprite, _bombSiteBSprite;
    DefuseSoundEvents _defuseSoundEvents;
    DefuseAudioClips _defuseAudioClips;

    Inventory::WeaponId _defaultPistolId = Inventory::WeaponId::G22;

    OrderedMap<Inventory::GunCategory, int> _gunCategoryMoney;
    OrderedMap<Inventory::WeaponId, int> _weaponMoney;
    std::vector<Ref<WeaponBuyZone>> _buyZones;  // of both teams
    Ref<Effects::BombExplosionEffect> _bombExplosionEffect;

    /// The weapons that the player keeps for the next life.
    std::vector<Inventory::WeaponSkinPair> _savedWeapons;
    double _lastBombAlertTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
