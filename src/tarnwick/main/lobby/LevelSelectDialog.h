#pragma once

#include <functional>
#include <set>

#include "engine/canvas/LayoutGroup.h"
#include "tarnwick/main/lobby/LevelSelectItemView.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// The dialog in which a party's owner selects the levels to play.
class LevelSelectDialog : public View {
    REFLECTED(LevelSelectDialog, View)

  public:
    /// Asset names of levels.
    using Names = std::vector<std::string>;
    using AppliedHandler = std::function<void(const Names& selected)>;

    /// Names that match no level stay selected. Throws InvalidOperationError if the dialog is already shown.
    void ShowLevels(const std::vector<Level::LevelRef>& levels, const Names& selected,
                    AppliedHandler handler);
    /// Passes the selection to the handler and hides the dialog.
    void Apply();
    /// Discards the selection.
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
    std::optional<int> _usualColumns;  // the layout's own column count
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
