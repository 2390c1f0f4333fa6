#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// A short notice that disappears by itself. A new one replaces the previous one.
class AlertView : public View {
    REFLECTED(AlertView, View)

  public:
    /// Shows a notice with the default icon.
    void ShowAttention(const std::string& text);
    void ShowAlert(const std::string& text, const AssetRef<Sprite>& sprite, const Color& color);

  protected:
    void WhenCreated() override;

  private:
    Routine HideAfterDelay();

    Ref<Image> _iconImage;
    Ref<Label> _titleText, _messageText;
    AssetRef<Sprite> _attentionSprite;
    float _time = 3;  // seconds for which it is shown

    RoutineHandle _hiding;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
