#pragma once

#include <functional>
#include <set>

#include "engine/canvas/LayoutGroup.h"
#include "tarnwick/main/lobby/LevelSelectItemView.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// Lets the owner of a party tick the levels in which it wants to play.
class LevelSelectDialog : public View {
    REFLECTED(LevelSelectDialog, View)

  public:
    /// Levels go by their asset's name.
    using Names = std::vector<std::string>;
    using AppliedHandler = std::function<void(const Names& selected)>;

    /// Selected names that no level has stay selected. InvalidOperationError while it is shown.
    void ShowLevels(const std::vector<Level::LevelRef>& levels, const Names& selected,
                    AppliedHandler handler);
    /// Hands over the selection, in no particular order, and hides.
    void Apply();
    /// Forgets the selection.
    void Hide() override;

  protected:
    void WhenCreated() override;

  private:
    void AddItem(const Level::LevelRef& level);

    Ref<Button> _applyButton;
    Ref<CloseButton> _closeButton;
    Ref<GridLayoutGroup> _layout;
    Ref<LevelSelectItemView> _itemTemplate;

    std::vector<Ref<LevelSelectItemView>> _items;
    std::set<std::string> _selected;
    AppliedHandler _handler;
    std::optional<int> _usualColumns;  // as the screen has them
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
