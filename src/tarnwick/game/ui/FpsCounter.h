#pragma once

#include <array>

#include "engine/canvas/Label.h"
#include "tarnwick/settings/GameSettingsStore.h"

namespace Vornhelm::Tarnwick::Game {

/// Shows the frames per second, if switched on in the settings.
class FpsCounter : public Component {
    REFLECTED(FpsCounter, Component)

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;
    void EachFrame() override;

  private:
    using Settings = Tarnwick::Settings::Game::GameSettings;
    using Store = Tarnwick::Settings::GameSettingsStore;

    void ApplySettings(std::shared_ptr<Settings> settings);
    Action<std::shared_ptr<Settings>> Listener() { return {this, &FpsCounter::ApplySettings}; }

    Ref<Label> _text;
    Color _greenColor, _yellowColor, _redColor;
    std::array<int, 20> _samples{};  // frames per second, each from the duration of one frame
    size_t _next = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
