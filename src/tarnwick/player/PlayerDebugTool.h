#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/player/movement/MovementStateId.h"
#include "tarnwick/ui/UI_LogData.h"

namespace Vornhelm::Tarnwick::Player {

/// Shows developers the state of a player: the kind of movement, a value between two limits, lines with other
/// values, and a number that scrolls across the screen. See UI/PlayerDebug.
class UI_PlayerDebug : public Component {
    REFLECTED(UI_PlayerDebug, Component)

  public:
    void ShowMovementState(Movement::MovementStateId state);
    void SetSliderValue(float value);
    void SetTickerText(int32_t number);
    /// Returns a free line for `UI_LogData::Show`, or the first one if all are taken.
    Ref<UI_LogData> FirstFlaggedLog() const;

  protected:
    void EachFrame() override;

  private:
    Color _litColor, _unlitColor;
    Ref<Image> _walkLamp, _jumpLamp, _idleLamp, _crouchLamp;

    Ref<Slider> _slider;
    float _minimum = 0, _maximum = 1;  // the slider's limits

    std::vector<Ref<UI_LogData>> _lines;

    Ref<Label> _ticker;
    float _tickerSpeed = 0;  // to the left, in canvas units per second
};

/// Gives access to the panel: `PlayerDebugTool::Instance()->Panel()`. No match contains it; place it in a
/// scene.
class PlayerDebugTool : public Component {
    REFLECTED(PlayerDebugTool, Component)

  public:
    static const Ref<PlayerDebugTool>& Instance() { return _instance; }
    const Ref<UI_PlayerDebug>& Panel() const { return _panel; }

  protected:
    void WhenCreated() override { _instance = this; }

  private:
    static inline Ref<PlayerDebugTool> _instance;
    Ref<UI_PlayerDebug> _panel;
};

}  // namespace Vornhelm::Tarnwick::Player
