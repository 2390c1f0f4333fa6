#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// A line about the state of the match, such as "Waiting for players". The match's states set it.
class GameStateView : public View {
    REFLECTED(GameStateView, View)

  public:
    const std::string& GetText() const { return _text->Text(); }
    void SetText(const std::string& text) { _text->SetText(text); }

  private:
    Ref<Label> _text;
};

}  // namespace Vornhelm::Tarnwick::Game
