#pragma once

#include "tarnwick/ui/PopupMenu.h"

namespace Vornhelm::Tarnwick::UI {

/// A menu of actions on one thing, such as a friend or an item. Its asset lists their kinds in `_ids`, and
/// `Actions::Get(kind).Title()` returns their captions.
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

    /// Opens the menu with those actions for which `isOffered` returns true. It closes at once if there are
    /// none.
    template <class IsOffered>
    void ShowActions(Vector2 position, bool preferRight, const IsOffered& isOffered) {
        Show();  // creates the items on the first call
        bool isEmpty = true;
        for (const auto& [item, kind] : _kinds) {
            const bool isVisible = isOffered(kind);
            SetItemVisible(item, isVisible);
            isEmpty &= !isVisible;
        }
        ShowAt(position, preferRight);
        if (isEmpty) Hide();
    }

    /// Called when the player has chosen an action.
    virtual void OnItemSelected(Kind kind) = 0;

  private:
    std::vector<Kind> _ids;

    OrderedMap<PopupMenuItemRef, Kind> _kinds;
};

}  // namespace Vornhelm::Tarnwick::UI
