#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/ui/PauseButton.h"
#include "tarnwick/game/ui/buy/WeaponBuyButton.h"
#include "tarnwick/game/ui/buy/WeaponBuyView.h"
#include "tarnwick/game/ui/chat/AlertView.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Game {

using Inventory::WeaponId;

// --- Available weapons ---

std::vector<WeaponId> GameController::GetWeaponIds() const {
    return Inventory::WeaponResources::GetWeaponIds();
}

void GameController::LoadWeaponParameters() {
    _weaponParameters = Inventory::WeaponResources::LoadParametersOfIds(GetWeaponIds());
    _weaponParametersById.Clear();
    for (const WeaponParametersRef& weapon : _weaponParameters)
        _weaponParametersById.Add(weapon->Id(), weapon);
}

const GameController::WeaponParametersRef& GameController::GetWeaponParameters(WeaponId id) const {
    return _weaponParametersById.At(id);
}

// --- The local player's weapons ---

std::vector<GameController::WeaponParametersRef> GameController::LocalPlayerWeaponParameters() const {
    std::vector<WeaponParametersRef> found;
    if (!_localPlayer) return found;
    for (const auto& weapon : _localPlayer->WeaponryController()->GetWeapons()) {
        found.push_back(weapon->Parameters());
    }
    return found;
}

void GameController::GiveWeapon(WeaponId id) {
    GiveWeapon(id, Inventory::WeaponManager::Instance()->GetEquippedSkinId(id));
}
void GameController::GiveWeapon(WeaponId id, InventoryItemId skin) {
    if (!_localPlayer) return Log::Of<GameController>().Error("there is no character to carry the weapon");
    _localPlayer->WeaponryController()->SetWeapon(Inventory::WeaponManager::Instance()->Get(id, skin),
                                                  Inventory::WeaponSetMode::SetAndTake);
}

// --- Buying ---

void GameController::SetupWeaponBuy() {
    if (!HasWeaponBuy()) return;
    _weaponBuyView->Bind(this);
    _weaponBuyView->SetCloseHandler({this, &GameController::HideWeaponBuyView});
    _weaponBuyView->AddVisibilityChangedHandler(CreateInputLockHandler(_weaponBuyView));
    _weaponBuyView->AddVisibilityChangedHandler({this, [this](bool isShown) {
                                                     if (!isShown) _pauseButton->IgnoreTapsBriefly();
                                                 }});
    _weaponBuyButton->SetClickHandler({this, [this] {
                                           if (IsWeaponBuyOpen()) _weaponBuyView->Show();
                                       }});
}

void GameController::BuyWeapon(const Inventory::WeaponParameters& weapon) {
    GiveWeapon(weapon.Id());
}

void GameController::StartWeaponBuy(double startTime, float duration) {
    _weaponBuyRoutine.Stop();
    _weaponBuyRoutine = StartRoutine(WeaponBuyCoroutine(startTime, duration));
}

Routine GameController::WeaponBuyCoroutine(double startTime, float duration) {
    constexpr float interval = 0.1f;
    while (true) {
        const double elapsed = RoomService::Client().ServerTime() - startTime;
        if (elapsed > duration || !_localPlayer) break;
        if (IsWeaponBuyOpen()) {
            _weaponBuyButton->Show();
            _weaponBuyView->SetTimeLeft(duration - float(elapsed));
        } else {
            _weaponBuyButton->Hide();
            HideWeaponBuyView();
        }
        co_yield Wait::Seconds(interval);
    }
    _weaponBuyButton->Hide();
    HideWeaponBuyView();
}

void GameController::HideWeaponBuyView() {
    _weaponBuyView->Hide();
}

// --- Dropped and picked-up weapons ---

void GameController::OnWeaponDropped(const Inventory::WeaponParameters& weapon) {
    _alertView->ShowAttention(Format(*LocalizationTerms::Match::Text2(),
                                     Inventory::WeaponResources::GetDisplayName(weapon, nullptr)));
}
void GameController::OnWeaponTaken(const Inventory::WeaponParameters& weapon) {
    _alertView->ShowAttention(Format(*LocalizationTerms::Match::Text3(),
                                     Inventory::WeaponResources::GetDisplayName(weapon, nullptr)));
}

}  // namespace Vornhelm::Tarnwick::Game
