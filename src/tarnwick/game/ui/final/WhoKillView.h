#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

class PlayerView;

/// Shows who has killed the player, with which weapon, and how much damage both have done to each other.
class WhoKillView : public View {
    REFLECTED(WhoKillView, View)

  public:
    using View::Show;
    /// Throws ArgumentNullError if the name, the picture or the killer is missing.
    void Show(const std::string& weaponName, const AssetRef<Sprite>& weaponPicture, const RoomPlayer& killer,
              int damageTaken, int damageGiven);

  private:
    Ref<PlayerView> _playerView;
    Ref<Image> _weaponPreview;
    Ref<Label> _weaponText, _damageTakenText, _damageGivenText;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
