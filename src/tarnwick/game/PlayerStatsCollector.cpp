#include "tarnwick/game/PlayerStatsCollector.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/MatchEventArgs.h"
#include "tarnwick/game/state/StateIds.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/gun/GunParameters.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PlayerStatsCollector)

using Player::Hit::HitRecord;

void PlayerStatsCollector::WhenCreated() {
    const Ref<GameController> match = GameController::Instance();
    match->MatchStarted().AddListener({this, [this](const MatchStartedArgs&) { OnMatchStarted(); }});
    // Don't wait until the match closes: many players close the game while the results are shown.
    match->MatchEnded().AddListener({this, [this](const MatchEndedArgs&) { Send(); }});
    match->MatchClosing().AddListener({this, [this](const MatchClosingArgs&) { Send(); }});
}

void PlayerStatsCollector::OnMatchStarted() {
    Player::Hit::HitManager::Instance()->AddHitListener(Ref<Player::Hit::HitEventsListener>(this));
    const Ref<GameController> match = GameController::Instance();
    match->LocalPlayerAssist().AddListener({this, &PlayerStatsCollector::OnAssist});
    match->LocalPlayerKill().AddListener({this, &PlayerStatsCollector::OnKill});
    match->LocalPlayerKilled().AddListener({this, &PlayerStatsCollector::OnKilled});
    Inventory::WeaponManager::Instance()->ShotFired.AddListener(
        {this, [this](const Ref<Inventory::WeaponController>& gun) { Count(gun->Parameters(), Shots); }});
}

void PlayerStatsCollector::Count(const AssetRef<Inventory::WeaponParameters>& weapon, Counter counter) {
    if (IsGun(weapon)) _weapons.GetOrAdd(int(weapon->Id()))[counter]++;
}
bool PlayerStatsCollector::IsGun(const AssetRef<Inventory::WeaponParameters>& weapon) {
    return dynamic_cast<const Inventory::Gun::GunParameters*>(weapon.Shared().get()) != nullptr;
}

void PlayerStatsCollector::OnHitEvent(const HitRecord& hit) {
    if (hit.Shooter == GameController::GetLocalRoomPlayer()) Count(hit.WeaponParameters, Hits);
}
void PlayerStatsCollector::OnKill(const HitRecord& hit) {
    Count(hit.WeaponParameters, Kills);
    if (hit.IsHeadshot) Count(hit.WeaponParameters, HeadshotKills);
}
void PlayerStatsCollector::OnAssist(const HitRecord& hit) {
    if (IsGun(hit.WeaponParameters)) _assists++;
}

void PlayerStatsCollector::Send() {
    using namespace ServiceProtocol;
    // Players who only waited for others, or left without choosing a team, have not played a match.
    const Ref<GameController> match = GameController::Instance();
    const bool hasPlayed =
        match->CurrentStateId() > State::StateIds::WaitingForPlayers && match->TimeSinceTeamChosen() > 0;
    if (_isSent || !hasPlayed || !Skerrow::Instance()) return;
    _isSent = true;
    JsonMap weapons;
    for (const auto& [id, counters] : _weapons) {
        weapons.Set(std::to_string(id), JsonList(counters.begin(), counters.end()));
    }
    Detach(MatchClaims::Claim(JsonMap{{Key::Kind, Request::MatchStats},
                                      {Key::Totals, JsonList{_assists, _deaths}},
                                      {Key::Weapons, weapons}}));
}

}  // namespace Vornhelm::Tarnwick::Game
