#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// A player's name, ID, avatar and medal. The name and the avatar's border have the team's colour.
class PlayerView : public View {
    REFLECTED(PlayerView, View)

  public:
    /// Fills and shows the view. Overrides call this first.
    virtual void SetPlayer(const RoomPlayer& player);

  private:
    Ref<Label> _uidText, _nameText;
    Ref<Image> _iconImage, _badgeImage, _borderImage;
    Color _trColor, _ctColor;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
