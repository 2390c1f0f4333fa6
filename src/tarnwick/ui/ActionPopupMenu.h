#pragma once

#include "tarnwick/ui/PopupMenu.h"

namespace Vornhelm::Tarnwick::UI {

/// A menu of what can be done with the thing that the player has touched, out of the actions that its screen
/// has chosen. `Actions` has them: `Actions::Get(kind).Title()`.
template <class Actions, class Kind>
class ActionPopupMenu : public PopupMenu {
    using Menu = ActionPopupMenu<Actions, Kind>;
    REFLECTED_TEMPLATE(Menu, PopupMenu, _ids)

  protected:
    void WhenCreated() override {
        PopupMenu::WhenCreated();
        for (const Kind kind : _ids) {
            const auto item = std::make_shared<PopupMenuItem>(Actions::Get(kind).Title());
            AddItem(item);
            _kinds.Set(item, kind);
        }
        SetItemSelectedHandler(
            {this, [this](const PopupMenuItemRef& item) { OnItemSelected(_kinds.At(item)); }});
    }

    /// Opens with the actions that are offered. Without any it closes at once.
    template <class IsOffered>
    void ShowActions(Vector2 position, bool preferRight, const IsOffered& isOffered) {
        Show();  // makes the items when it is the first time
        bool isEmpty = true;
        for (const auto& [item, kind] : _kinds) {
            const bool isVisible = isOffered(kind);
            SetItemVisible(item, isVisible);
            isEmpty &= !isVisible;
        }
        ShowAt(position, preferRight);
        if (isEmpty) Hide();
    }

    /// The player has chosen it.
    virtual void OnItemSelected(Kind kind) = 0;

  private:
    std::vector<Kind> _ids;

    OrderedMap<PopupMenuItemRef, Kind> _kinds;
};

}  // namespace Vornhelm::Tarnwick::UI
