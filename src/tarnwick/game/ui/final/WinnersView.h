#pragma once

#include "tarnwick/game/Team.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Winners {

/// Who has won a round or a match.
class WinnersView : public View {
    REFLECTED(WinnersView, View)

  public:
    /// With its best player and why he is the best; he may be none.
    void ShowWinTeam(Team team, const RoomPlayer& mvp, const std::string& mvpText);
    /// The best players; second and third may be none.
    void ShowWinPlayers(const RoomPlayer& first, const RoomPlayer& second, const RoomPlayer& third);
    void Hide() override;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Winners
