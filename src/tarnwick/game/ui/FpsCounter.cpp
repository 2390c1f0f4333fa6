#include "tarnwick/game/ui/FpsCounter.h"

#include <numeric>

#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(FpsCounter, _text, _greenColor, _yellowColor, _redColor)

void FpsCounter::WhenCreated() {
    Store::Instance().AddChangedListener(Listener());
    ApplySettings(Store::Instance().Settings());
}
void FpsCounter::WhenDestroyed() {
    Store::Instance().RemoveChangedListener(Listener());
}

void FpsCounter::ApplySettings(std::shared_ptr<Settings> settings) {
    GetObject()->SetActive(settings->FpsCounter);
    _text->GetObject()->SetActive(IsEnabled());
}

void FpsCounter::EachFrame() {
    constexpr int smooth = 45, usable = 25;
    const float seconds = Clock::UnscaledFrameTime();
    if (seconds <= 0) return;
    _samples[_next] = ToInt32(1 / seconds);
    _next = (_next + 1) % _samples.size();
    const int average = std::accumulate(_samples.begin(), _samples.end(), 0) / int(_samples.size());
    _text->SetText(std::to_string(average));
    _text->SetColor(average >= smooth ? _greenColor : average >= usable ? _yellowColor : _redColor);
}

}  // namespace Vornhelm::Tarnwick::Game
