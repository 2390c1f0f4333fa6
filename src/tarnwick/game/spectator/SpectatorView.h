#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/game/ui/players/PlayerView.h"

namespace Vornhelm::Tarnwick::Game::UI::Spectator {

/// Shows whom the player is watching, with buttons for the next and the previous one.
class SpectatorView : public View {
    REFLECTED(SpectatorView, View)

  public:
    void ShowTarget(const RoomPlayer& player);
    void SetNextHandler(Action<> handler) { _nextHandler = std::move(handler); }
    void SetPreviousHandler(Action<> handler) { _previousHandler = std::move(handler); }

  protected:
    void WhenCreated() override;

  private:
    Ref<Button> _previousButton, _nextButton;
    Ref<PlayerView> _playerView;
    Action<> _nextHandler, _previousHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Spectator
