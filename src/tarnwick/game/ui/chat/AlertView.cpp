#include "tarnwick/game/ui/chat/AlertView.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(AlertView)

void AlertView::ShowAttention(const std::string& text) {}
void AlertView::ShowAlert(const std::string& text, const AssetRef<Sprite>& sprite, const Color& color) {}

}  // namespace Vornhelm::Tarnwick::Game::UI
