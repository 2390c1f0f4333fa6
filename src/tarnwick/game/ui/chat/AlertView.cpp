#include "tarnwick/game/ui/chat/AlertView.h"

#include "engine/scene/Clock.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(AlertView, _iconImage, _titleText, _messageText, _attentionSprite, _time)

void AlertView::WhenCreated() {
    _titleText->SetText(ToUpper(LocalizationTerms::Common::Text3().value_or("")));
}

void AlertView::ShowAttention(const std::string& text) {
    ShowAlert(text, _attentionSprite, Color::White);
}

void AlertView::ShowAlert(const std::string& text, const AssetRef<Sprite>& sprite, const Color& color) {
    Show();
    _hiding.Stop();
    _messageText->SetText(text);
    _iconImage->SetSprite(sprite);
    _iconImage->SetColor(color);
    _hiding = StartRoutine(HideAfterDelay());
}

Routine AlertView::HideAfterDelay() {
    // FrameTime limits long frames: nobody can read the notice while the game stands still.
    for (float shown = 0; shown < _time; shown += Clock::FrameTime()) co_yield Wait::Frame();
    Hide();
}

}  // namespace Vornhelm::Tarnwick::Game::UI
