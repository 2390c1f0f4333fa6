#pragma once

#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Engine {
class Sprite;
}

namespace Vornhelm::Tarnwick::Game::UI {

/// Who has killed the player, with what, and what both have done to each other.
class WhoKillView : public View {
    REFLECTED(WhoKillView, View)

  public:
    using View::Show;
    void Show(const std::string& weaponName, const AssetRef<Sprite>& weaponPicture, const RoomPlayer& killer,
              int damageTaken, int damageGiven);
};

}  // namespace Vornhelm::Tarnwick::Game::UI
