#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// A player with name, picture and medal, in the colour of his team.
class PlayerView : public View {
    REFLECTED(PlayerView, View)

  public:
    /// Fills it and shows it. Overrides call this first.
    virtual void SetPlayer(const RoomPlayer& player);

  private:
    Ref<Label> _uidText, _nameText;
    Ref<Image> _iconImage, _badgeImage, _borderImage;
    Color _trColor, _ctColor;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
