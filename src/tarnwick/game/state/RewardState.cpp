#include "tarnwick/game/state/RewardState.h"

#include <algorithm>
#include <ranges>

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/GameRpcHelper.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/final/LevelUpView.h"
#include "tarnwick/game/ui/final/RewardView.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerRowComparer.h"
#include "tarnwick/profile/ProfileManager.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/service/UserEventReporter.h"

namespace Vornhelm::Tarnwick::Game::State {

using Main::Inventory::CurrencyType;
using Main::Inventory::InventoryItemId;
using Profile::ProfileManager;

void RewardState::Bind(const Ref<GameController>& controller) {
    MatchEndState::Bind(controller);
    _controller = controller;
    _levelUpView = FinalView()->GetResultTab<UI::Final::LevelUpView>();
    _rewardView = FinalView()->GetResultTab<UI::Final::RewardView>();
    _rewardView->Hide();
    _levelAtBind = ProfileManager::Instance()->GetLevel();
}

void RewardState::Enter() {
    MatchEndState::Enter();
    Level::LevelCatalog::Prepare();  // for the vote in the next state
    _rewardView->Show();
    GameRpcHelper::Instance()->SetRewardReceived(
        [before = _levelUpView, view = _rewardView](const RewardMessage& reward, const RoomPlayer& player) {
            before->Hide();
            view->Enqueue(reward, player);
        });
    GrantRewards();
}

void RewardState::GrantRewards() {
    if (!GameManager::Instance()->IsPublic() || std::exchange(_hasClaimedRewards, true)) return;
    for (const Kind kind : EarnedRewards()) Detach(RequestDropAsync(kind));
}

void RewardState::Leave() {
    GameRpcHelper::Instance()->SetRewardReceived(nullptr);
    _levelUpView->Hide();
    _rewardView->Hide();
}

std::vector<RewardMessage::Kind> RewardState::EarnedRewards() const {
    if (IsLevelChanged()) return {Kind::LevelUp};
    std::vector<Kind> earned;
    if (_hasGoodPlace) earned.push_back(Kind::GoodGame);
    if (HasPlayedLongEnough()) earned.push_back(Kind::DropInGame);
    return earned;
}

bool RewardState::IsLevelChanged() const {
    return _levelAtBind != ProfileManager::Instance()->GetLevel();
}

void RewardState::ReadResults() {
    const Realtime::Room& room = RoomService::CurrentRoom();
    if (!RoomProps::HasFinalWinTeam(room)) return;
    const RoomPlayers ranked =
        _controller->CreatePlayerComparer()->SortByRank(RoomProps::GetFinalPlayers(room));
    _hasGoodPlace =
        std::ranges::any_of(ranked | std::views::take(_goodGameDropPlaces), &Realtime::Player::IsLocal);
}

bool RewardState::HasPlayedLongEnough() const {
    return _controller->TimeSinceTeamChosen() >= _gameDropMinPlayTime;
}

Task<> RewardState::RequestDropAsync(Kind kind) {
    using namespace ServiceProtocol;
    const Ref<GameRpcHelper> match = GameRpcHelper::Instance();
    const Json answer =
        co_await MatchClaims::Claim(JsonMap{{Key::Kind, Request::MatchDrop}, {Key::Number, int(kind)}});
    if (answer.IsNull()) co_return;
    Brannic::InventoryChange change;
    if (const Json* const record = answer.AsMap().Find(Key::Record)) {
        change.Items.push_back(Skerrow::ParseInventoryItem(record->AsText()));
    }
    if (const Json* const coins = answer.AsMap().Find(Key::Coins)) {
        change.Currencies.SetAmount(int32_t(CurrencyType::Coins), coins->ToInt32());
    }
    if (kind == Kind::LevelUp) UserEventReporter::ReportEndOfMatchReward1(change);
    if (kind == Kind::GoodGame) UserEventReporter::ReportEndOfMatchReward2(change);
    if (kind == Kind::DropInGame) UserEventReporter::ReportEndOfMatchReward3(change);
    // Players who have already left the match find the reward in their inventory.
    if (match && RoomService::Client().InRoom()) AnnounceReward(change, kind);
}

void RewardState::AnnounceReward(const Brannic::InventoryChange& change, Kind kind) {
    const auto amount = [&](CurrencyType currency) {
        const int32_t* const found = change.Currencies.Find(int32_t(currency));
        return found ? *found : 0;
    };
    RewardMessage message;
    if (change.HasItems() && change.Items[0]->Definition()) {
        message.itemId = InventoryItemId(change.Items[0]->Definition()->Id);
    }
    message.coins = amount(CurrencyType::Coins);
    message.secondCurrency = amount(CurrencyType::Gold);
    message.kind = kind;
    if (message.HasContent()) GameRpcHelper::Instance()->SendReward(message);
}

}  // namespace Vornhelm::Tarnwick::Game::State
