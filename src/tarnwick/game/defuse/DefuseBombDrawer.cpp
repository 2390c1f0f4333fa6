#include "tarnwick/game/defuse/DefuseBombDrawer.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/player/PlayerController.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

FIELDS(DefuseBombDrawer, _bombSprite, _trColor, _ctColor)

namespace {
Team TeamOf(const DefuseBombDrawer::Viewer& viewer) {
    return viewer ? viewer->Team() : GameController::LocalTeam();
}
}  // namespace

bool DefuseBombDrawer::IsShown(const Viewer& viewer, bool spotted) const {
    const Team team = TeamOf(viewer);
    return team == Team::Tr || (team == Team::Ct && spotted);
}

Color DefuseBombDrawer::GetColor(const Viewer& viewer, bool) const {
    return TeamOf(viewer) == Team::Ct ? _ctColor : _trColor;
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
