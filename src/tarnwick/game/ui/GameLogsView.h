#pragma once

#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// Short lines on what happens in the match. Each goes after a few seconds.
class GameLogsView : public View {
    REFLECTED(GameLogsView, View)

  public:
    void AddText(const std::string& text);
    /// {0} in the format is the player's name.
    void AddPlayerLog(const RoomPlayer& player, const std::string& format);
    /// {0} in the format is the value, in a colour of its own.
    void AddValueLog(const std::string& format, int value);
    /// What a player says. Neutral is what all can read; the rest has the colour of his team.
    void AddPlayerMessage(const RoomPlayer& player, const std::string& text, bool neutral);
};

}  // namespace Vornhelm::Tarnwick::Game
