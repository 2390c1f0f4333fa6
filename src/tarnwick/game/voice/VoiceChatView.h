#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "tarnwick/ui/TextView.h"
#include "tarnwick/ui/TimedView.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

/// Shows who is speaking. If the player presses the key to speak while voice chat is off, shows a note.
class VoiceChatView : public View {
    REFLECTED(VoiceChatView, View)

  public:
    /// Called when somebody has started or stopped speaking.
    void Refresh();

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    int _maxItemsCount = 4;  // number of names that fit
    Ref<Image> _image;       // shown while anybody is speaking
    Ref<TextView> _prefab;
    Color _ctColor, _trColor;
    Ref<TimedView> _offNote;  // says that voice chat is off

    std::optional<ViewPool<TextView>> _rows;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice
