#include "tarnwick/game/ReconnectDialog.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(ReconnectDialog)

void ReconnectDialog::Show(float seconds) {}

}  // namespace Vornhelm::Tarnwick::Game
