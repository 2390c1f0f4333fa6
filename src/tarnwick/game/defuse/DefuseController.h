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

/// Two teams play rounds, with one life in each. The raiders (Tr) carry a bomb to one of two sites and plant
/// it; the guards (Ct) prevent that or defuse it. Money for weapons comes from kills, the bomb and won
/// rounds, and so do the weapons of who survives one. The match ends when a team has won more than half of
/// all rounds.
///
/// Money and points are built in DefuseControllerRewards.cpp. Each client changes those of its own player
/// only.
class DefuseController : public GameController, public Inventory::Bomb::BombEventsListener {
    REFLECTED(DefuseController, GameController)

  public:
    const std::shared_ptr<DefuseBombDrawer>& RadarBombDrawer() const { return _radarBombDrawer; }

    // --- For the states of a round ---

    float RoundStartingTime() const { return float(_roundStartingTime); }
    /// The first round's money, and a new life for everybody. Survivors keep their weapons, but not the bomb.
    void OnRoundStarting();
    /// Buying counts from the start of the round, not from a player's spawn. Before the rounds it does.
    void StartBuyPeriod();
    /// The bomb lies, and was planted before the round's time was over: it alone decides the round.
    bool IsBombPlantedInTime() const;
    void PayRoundReward(Team winners);
    /// Before a round, to who was paid for none yet.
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

    // --- A life ---
    void OnTeamChosen() override;
    void ChangeSides() override;
    /// Before a round is fought. Who was away over its start hears of that first, and still plays it.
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
    /// Nobody comes into it any more, and it is not decided yet.
    bool IsRoundPlayed() const;
    bool IsInOwnBuyZone() const;
    void ShowBombSites();
    AssetRef<Sprite> GetScoreboardIcon(const RoomPlayer& player) const;
    AssetRef<Sprite> GetRadarIcon(const RoomPlayer& player) const;

    /// What he holds now, without the bomb, he has in his next life.
    void SaveWeapons();
    void RestoreWeapons();
    void GiveBombToCarrier();
    void SpectateOrShowBombSite();
    /// What he does with the bomb is announced every few seconds at most, though he tries in each frame.
    bool MayAlertAboutBomb();

    void AddMoney(int amount);
    void AddReward(int money, int points);
    int GetKillReward(const Inventory::WeaponParameters& weapon) const;

    // --- How long each state lasts, in seconds ---
    int _warmupTime = 20;
    int _startingTime = 5;
    int _roundStartingTime = 8;
    int _roundRunningTime = 105;
    int _roundEndingTime = 5;
    int _statisticsTime = 8;
    float _levelUpTime = 8;

    float _weaponBuyTime = 25;    // seconds from the start of a round; longer than that state
    float _whoKillViewTime = 3;   // seconds
    float _bombAlertInteval = 3;  // seconds at least between two alerts of what the player does with the bomb
    int _roundsCount = 9;         // above 0

    // --- Money ---
    int _startMoney = 900;
    int _maxMoney = 12000;  // all that rewards can bring; also what everybody has before the first round
    int _winTeamReward = 3200;
    int _lossReward = 1600;            // for the first lost round in a row
    int _consecutiveLossReward = 500;  // more for each further one
    int _maxLossReward = 3100;         // at most
    int _bombPlantReward = 300;
    int _bombDefusedReward = 400;
    std::vector<DefuseGunTypeReward> _gunTypeRewards;  // for a kill; the last one of the same kind counts
    std::vector<WeaponIdReward> _weaponIdRewards;

    // --- Points ---
    int _killPoints = 2;
    int _assistancePoints = 1;
    int _suicidePoints = -1;
    int _bombPlantPoints = 2;
    int _bombExplodesPoints = 2;  // for who has planted it
    int _defusingBombPoints = 3;

    // --- Looks and sounds ---
    std::shared_ptr<DefuseBombDrawer> _radarBombDrawer;
    AssetRef<Sprite> _defuseKitSprite;  // on the scoreboard; the weapons' own pictures are too wide for it
    AssetRef<Sprite> _bombSiteASprite, _bombSiteBSprite;
    DefuseSoundEvents _defuseSoundEvents;
    DefuseAudioClips _defuseAudioClips;

    Inventory::WeaponId _defaultPistolId = Inventory::WeaponId::G22;

    OrderedMap<Inventory::GunCategory, int> _gunCategoryMoney;
    OrderedMap<Inventory::WeaponId, int> _weaponMoney;
    std::vector<Ref<WeaponBuyZone>> _buyZones;  // of both teams
    Ref<Effects::BombExplosionEffect> _bombExplosionEffect;

    /// What he carries over into the next life.
    std::vector<Inventory::WeaponSkinPair> _savedWeapons;
    double _lastBombAlertTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
