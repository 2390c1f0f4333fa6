#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// One line on what the match waits for. The states of a match write it.
class GameStateView : public View {
    REFLECTED(GameStateView, View)

  public:
    const std::string& GetText() const { return _text->Text(); }
    void SetText(const std::string& text) { _text->SetText(text); }

  private:
    Ref<Label> _text;
};

}  // namespace Vornhelm::Tarnwick::Game
