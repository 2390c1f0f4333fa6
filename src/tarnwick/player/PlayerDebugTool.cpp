#include "tarnwick/player/PlayerDebugTool.h"

#include <algorithm>

#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(UI_PlayerDebug, _litColor, _unlitColor, _walkLamp, _jumpLamp, _idleLamp, _crouchLamp, _slider,
       _minimum, _maximum, _lines, _ticker, _tickerSpeed)
FIELDS(PlayerDebugTool, _panel)

void UI_PlayerDebug::ShowMovementState(Movement::MovementStateId state) {
    using enum Movement::MovementStateId;
    const std::pair<Movement::MovementStateId, Ref<Image>> lamps[] = {
        {Walk, _walkLamp}, {Jump, _jumpLamp}, {Idle, _idleLamp}, {Crouch, _crouchLamp}};
    for (const auto& [id, lamp] : lamps) lamp->SetColor(id == state ? _litColor : _unlitColor);
}

void UI_PlayerDebug::SetSliderValue(float value) {
    _slider->SetValue((value - _minimum) / (_maximum - _minimum));
}

void UI_PlayerDebug::SetTickerText(int32_t number) {
    _ticker->SetText(Engine::ToText(number));
}

Ref<UI_LogData> UI_PlayerDebug::FirstFlaggedLog() const {
    const auto free = std::ranges::find_if(_lines, [](const auto& line) { return line->IsFree(); });
    return free == _lines.end() ? _lines.at(0) : *free;
}

void UI_PlayerDebug::EachFrame() {
    const Ref<Transform> ticker = _ticker->GetTransform();
    ticker->SetLocalPosition(ticker->LocalPosition() - Vector3(_tickerSpeed * Clock::FrameTime(), 0, 0));
}

}  // namespace Vornhelm::Tarnwick::Player
