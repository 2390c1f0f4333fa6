#include "tarnwick/game/ui/final/WhoKillView.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(WhoKillView)

void WhoKillView::Show(const std::string& weaponName, const AssetRef<Sprite>& weaponPicture,
                       const RoomPlayer& killer, int damageTaken, int damageGiven) {}

}  // namespace Vornhelm::Tarnwick::Game::UI
