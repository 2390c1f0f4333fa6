#pragma once

#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// A player with name, picture and medal, in the colour of his team.
class PlayerView : public View {
    REFLECTED(PlayerView, View)

  public:
    /// Fills it and shows it. Overrides call this first.
    virtual void SetPlayer(const RoomPlayer& player);
};

}  // namespace Vornhelm::Tarnwick::Game::UI
