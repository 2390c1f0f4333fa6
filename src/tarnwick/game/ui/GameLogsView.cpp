#include "tarnwick/game/ui/GameLogsView.h"

#include "engine/scene/Clock.h"
#include "engine/system/Device.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/ui/Colorize.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameLogsView, _image, _text, _ctColor, _trColor, _pointsColor, _textColor, _timeout)

void GameLogsView::WhenCreated() {
    const Screen& screen = Device::Current().screen;
    const bool isWide = float(screen.width) > 1.8f * float(screen.height);
    _lines.emplace(isWide ? 3 : 5, _text, _timeout, Ref<Component>(this));
    _lines->Emptied().Add(this, &GameLogsView::HideBackground);
    HideBackground();
}

void GameLogsView::AddLine(const std::string& markup) {
    Show();
    _image->GetObject()->SetActive(true);
    _lines->Add()->SetText(markup);
}

void GameLogsView::AddText(const std::string& text) {
    AddLine(Colorize(text, _textColor));
}
void GameLogsView::AddPlayerLog(const RoomPlayer& player, const std::string& format) {
    if (_playerLogLimit.Take(uint64_t(Clock::Time() * 1000)))
        AddText(Format(format, Engine::EmbeddedName(player->Name())));
}
void GameLogsView::AddValueLog(const std::string& format, int value) {
    AddLine(Format(Colorize(format, _textColor), Colorize(Engine::ToText(value), _pointsColor)));
}
void GameLogsView::AddPlayerMessage(const RoomPlayer& player, const std::string& text, bool neutral) {
    const Team team = PlayerProps::GetTeam(player);
    const Color& color = team == Team::Ct ? _ctColor : team == Team::Tr ? _trColor : _textColor;
    AddLine(Colorize(player->Name(), color) + Colorize(": ", _textColor) +
            Colorize(text, neutral ? _textColor : color));
}

}  // namespace Vornhelm::Tarnwick::Game
