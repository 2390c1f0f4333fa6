#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

/// Who speaks at the moment.
class VoiceChatView : public View {
    REFLECTED(VoiceChatView, View)

  public:
    /// After somebody has begun or ended.
    void Refresh();
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice
