#include "tarnwick/game/ui/ScreenshotView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(ScreenshotView)

}  // namespace Vornhelm::Tarnwick::Game
