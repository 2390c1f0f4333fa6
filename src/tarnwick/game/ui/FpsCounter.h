#pragma once

#include <array>

#include "engine/canvas/Label.h"
#include "tarnwick/settings/GameSettingsStore.h"

namespace Vornhelm::Tarnwick::Game {

/// Shows how many frames a second there are, if the player wants to know.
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
    std::array<int, 20> _samples{};  // frames a second, by the length of one frame each
    size_t _next = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
