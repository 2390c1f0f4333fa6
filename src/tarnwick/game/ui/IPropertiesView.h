#pragma once

#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game {

/// A view of the match that shows players' properties. While it is visible, `GameView` tells it about
/// changes. It must read what it has missed when it is shown again.
class IPropertiesView {
  public:
    virtual ~IPropertiesView() = default;

    /// Returns the keys of the properties that the view shows, as defined in `PlayerProps` and
    /// `PlayerPropertyKeys`.
    virtual const std::vector<std::string>& PropertyKeys() const = 0;
    /// Called when anything may have changed, such as after somebody has joined or left.
    virtual void RefreshAll() = 0;
    /// Called when properties that the view shows have changed for one player.
    virtual void OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
