#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/runtime/RateLimit.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/TimedList.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// Events in the match and chat messages, as lines that disappear after a few seconds.
class GameLogsView : public View {
    REFLECTED(GameLogsView, View)

  public:
    void AddText(const std::string& text);
    /// Reports that a player has joined, left or changed teams. {0} in the format is the player's name.
    void AddPlayerLog(const RoomPlayer& player, const std::string& format);
    /// {0} in the format is the value, which gets its own colour.
    void AddValueLog(const std::string& format, int value);
    /// Shows what a player has written. `neutral` is true for messages to everybody. Those to the team are
    /// shown in its colour.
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
    /// A modified client can join, leave and change teams all the time. Without a limit, nobody could read
    /// what others write.
    RateLimit _playerLogLimit{0.2, 20};
};

}  // namespace Vornhelm::Tarnwick::Game
