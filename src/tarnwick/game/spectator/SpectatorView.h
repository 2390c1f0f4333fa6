#pragma once

#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Spectator {

/// Whom the player watches, with buttons to the next one and the one before.
class SpectatorView : public View {
    REFLECTED(SpectatorView, View)

  public:
    void ShowTarget(const RoomPlayer& player);
    void SetNextHandler(Action<> handler) { _nextHandler = std::move(handler); }
    void SetPreviousHandler(Action<> handler) { _previousHandler = std::move(handler); }

  private:
    Action<> _nextHandler, _previousHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Spectator
