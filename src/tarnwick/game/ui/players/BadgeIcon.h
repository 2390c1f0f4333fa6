#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game::UI {

struct BadgeIcon {
    /// Shows a player's medal. Hides the image if there is none, or if this game does not know it.
    static void Show(const Ref<Image>& image, const RoomPlayer& player);
};

}  // namespace Vornhelm::Tarnwick::Game::UI
