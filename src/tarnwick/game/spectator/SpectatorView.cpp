#include "tarnwick/game/spectator/SpectatorView.h"

namespace Vornhelm::Tarnwick::Game::UI::Spectator {

FIELDS(SpectatorView, _previousButton, _nextButton, _playerView)

void SpectatorView::WhenCreated() {
    _previousButton->Clicked().Add({this, [this] {
                                        if (_previousHandler) _previousHandler();
                                    }});
    _nextButton->Clicked().Add({this, [this] {
                                    if (_nextHandler) _nextHandler();
                                }});
}

void SpectatorView::ShowTarget(const RoomPlayer& player) {
    _playerView->SetPlayer(player);
    Show();
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Spectator
