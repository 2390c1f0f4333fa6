#include "tarnwick/game/ui/players/BadgeIcon.h"

#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Game::UI {

void BadgeIcon::Show(const Ref<Image>& image, const RoomPlayer& player) {
    const Main::Inventory::InventoryItemId id = PlayerProps::GetBadgeId(player);
    const auto inventory = Main::Inventory::InventoryManager::Instance();
    image->SetEnabled(inventory->IsBadge(id));
    if (image->IsEnabled()) image->SetSprite(inventory->GetBadgeDefinition(id)->GetSprite());
}

}  // namespace Vornhelm::Tarnwick::Game::UI
