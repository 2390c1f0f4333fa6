#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game::UI {

struct BadgeIcon {
    /// Shows the medal that a player wears; the image is off when he has none, or one that is unknown here.
    static void Show(const Ref<Image>& image, const RoomPlayer& player);
};

}  // namespace Vornhelm::Tarnwick::Game::UI
