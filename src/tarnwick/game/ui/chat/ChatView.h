#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

/// Where players write to each other, and choose whom they no longer want to read or hear.
class ChatView : public View {
    REFLECTED(ChatView, View)

  public:
    void Show() override;
    void Hide() override;
    /// Messages and players anew: after somebody came, left or changed sides. Nothing happens while it is
    /// hidden.
    void Refresh();
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
