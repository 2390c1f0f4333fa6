#pragma once

#include "tarnwick/game/ui/HeldButton.h"

namespace Vornhelm::Tarnwick::Game::Radar {

/// Enlarges the radar for as long as it is held.
class RadarButton : public UI::HeldButton {
    REFLECTED(RadarButton, UI::HeldButton)
};

}  // namespace Vornhelm::Tarnwick::Game::Radar
