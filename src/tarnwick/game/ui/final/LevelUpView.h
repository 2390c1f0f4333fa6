#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// The player's rank, and how the experience of the match brings him further.
class LevelUpView : public View {
    REFLECTED(LevelUpView, View)

  public:
    using View::Show;
    void Show(int earnedExperience);
    /// He has reached a new rank, counted from 0.
    void ShowLevelUp(int level);
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
