#pragma once

#include <functional>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// A level with a checkbox.
class LevelSelectItemView : public View {
    REFLECTED(LevelSelectItemView, View)

  public:
    using ToggledHandler = std::function<void(bool isTicked)>;

    /// Throws ArgumentNullError if the level or the handler is missing.
    void Bind(const Level::LevelRef& level, bool isTicked, ToggledHandler handler);
    void Toggle();

  protected:
    void WhenCreated() override;

  private:
    void SetTicked(bool isTicked);

    Ref<Label> _levelNameText;
    Ref<Image> _levelPreviewImage;
    Ref<Image> _detailsImage;  // its colour shows whether the level is selected
    Color _selectedColor, _unselectedColor;
    Ref<Image> _checkmarkImage;

    ToggledHandler _handler;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
