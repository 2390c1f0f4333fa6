#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "tarnwick/ui/TextView.h"
#include "tarnwick/ui/TimedView.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

/// Who speaks at the moment. Where the key to speak does nothing, it says why.
class VoiceChatView : public View {
    REFLECTED(VoiceChatView, View)

  public:
    /// After somebody has begun or ended.
    void Refresh();

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    int _maxItemsCount = 4;  // names that there is room for
    Ref<Image> _image;       // shown while anybody speaks
    Ref<TextView> _prefab;
    Color _ctColor, _trColor;
    Ref<TimedView> _offNote;  // the player has not switched the voices on

    std::optional<ViewPool<TextView>> _rows;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice
