#pragma once

#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game {

/// A view of the match that shows what players have in their tables of properties. `GameView` tells it of
/// changes while it is shown; what it misses while hidden it reads when it is shown again.
class IPropertiesView {
  public:
    virtual ~IPropertiesView() = default;

    /// The keys that it shows, as `PlayerProps` and `PlayerPropertyKeys` name them.
    virtual const std::vector<std::string>& PropertyKeys() const = 0;
    /// Anything may have changed: somebody came or left.
    virtual void RefreshAll() = 0;
    /// Some of its keys have changed for one player.
    virtual void OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
