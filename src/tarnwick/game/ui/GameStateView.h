#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// One line on what the match waits for. The states of a match write it.
class GameStateView : public View {
    REFLECTED(GameStateView, View)

  public:
    const std::string& GetText() const { return _shownText; }
    void SetText(const std::string& text);

  private:
    std::string _shownText;
};

}  // namespace Vornhelm::Tarnwick::Game
