#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/runtime/RateLimit.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/TimedList.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// Short lines on what happens in the match. Each goes after a few seconds.
class GameLogsView : public View {
    REFLECTED(GameLogsView, View)

  public:
    void AddText(const std::string& text);
    /// Where a player goes. {0} in the format is his name.
    void AddPlayerLog(const RoomPlayer& player, const std::string& format);
    /// {0} in the format is the value, in a colour of its own.
    void AddValueLog(const std::string& format, int value);
    /// What a player says. Neutral is what all can read; the rest has the colour of his team.
    void AddPlayerMessage(const RoomPlayer& player, const std::string& text, bool neutral);

  protected:
    void WhenCreated() override;

  private:
    void AddLine(const std::string& markup);
    void HideBackground() { _image->GetObject()->SetActive(false); }

    Ref<Image> _image;
    Ref<Label> _text;
    Color _ctColor, _trColor, _pointsColor, _textColor;
    float _timeout = 6;  // seconds for which a line is shown

    std::optional<TimedList<Label>> _lines;
    /// A changed game can come, go and change sides all the time, and nobody could read any more what others
    /// write.
    RateLimit _moves{0.2, 20};
};

}  // namespace Vornhelm::Tarnwick::Game
