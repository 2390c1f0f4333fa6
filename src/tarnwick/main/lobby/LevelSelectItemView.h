#pragma once

#include <functional>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// A level that can be ticked.
class LevelSelectItemView : public View {
    REFLECTED(LevelSelectItemView, View)

  public:
    using ToggledHandler = std::function<void(bool isTicked)>;

    /// ArgumentNullError without a level or a handler.
    void Bind(const Level::LevelRef& level, bool isTicked, ToggledHandler handler);
    void Toggle();

  protected:
    void WhenCreated() override;

  private:
    void SetTicked(bool isTicked);

    Ref<Label> _levelNameText;
    Ref<Image> _levelPreviewImage;
    Ref<Image> _detailsImage;  // has the colour of the state
    Color _selectedColor, _unselectedColor;
    Ref<Image> _checkmarkImage;

    ToggledHandler _handler;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
