#include "tarnwick/game/ui/final/RewardView.h"

#include "engine/canvas/ScrollArea.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/ui/AudioManager.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(RewardView, _itemPrefab, _poolSize, _animationInvervalSec)

void RewardView::WhenCreated() {
    _items.emplace(_itemPrefab, _poolSize);
}

void RewardView::Show() {
    if (_items) _items->Clear();
    View::Show();
    ShowQueuedRewards();
}

void RewardView::ShowQueuedRewards() {
    if (!_showRoutine && GetObject()->IsActive()) _showRoutine = StartRoutine(ShowRoutine());
}

void RewardView::Enqueue(const RewardMessage& reward, const RoomPlayer& player) {
    if (!player) throw ArgumentNullError("a reward requires a player");
    _queue.emplace_back(reward, player);
    ShowQueuedRewards();
}

Routine RewardView::ShowRoutine() {
    while (!_queue.empty()) {
        const auto [reward, player] = _queue.front();
        _queue.pop_front();
        ShowReward(reward, player);
        AudioManager::Instance()->PlayReward();
        if (player->IsLocal() && !reward.bonus) {  // a bonus is at the top
            co_yield Wait::Frame();                // wait until the list has grown
            GetComponent<ScrollArea>()->SetVerticalPosition(0);
        }
        co_yield Wait::Seconds(_animationInvervalSec);
    }
}

void RewardView::ShowReward(const RewardMessage& reward, const RoomPlayer& player) {
    if (!_items->HasNext()) _items->Clear();
    const Ref<RewardItemView> item = _items->Next();
    item->GetTransform()->SetAsLastSibling();
    if (reward.bonus) item->GetTransform()->SetAsFirstSibling();
    item->SetPlayer(player);
    item->SetKind(reward.kind);
    const auto inventory = Main::Inventory::InventoryManager::Instance();
    if (reward.coins > 0) {
        item->SetCoins(reward.coins);
        return;
    }
    try {
        item->SetItem(inventory->GetPreviewImage(reward.itemId), inventory->GetItemName(reward.itemId),
                      inventory->GetItemColor(reward.itemId));
    } catch (const KeyNotFoundError&) {
        item->SetItem(nullptr, "", Color::Clear);  // this version of the game does not know the item
    }
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
