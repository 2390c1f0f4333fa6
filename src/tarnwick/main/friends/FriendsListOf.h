#pragma once

#include "tarnwick/main/friends/FriendActionPopupMenu.h"
#include "tarnwick/main/friends/FriendRowView.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// What all lists of players have in common: tapping a row highlights it and opens a menu beside the finger,
/// and closing the menu removes the highlight.
template <class List>
class FriendsListOf : public List {
    REFLECTED_TEMPLATE(FriendsListOf, List, _popupMenu)

  public:
    /// Sets who is notified when an action on one of the players is done, or null for nobody.
    void SetActionListener(const Ref<FriendActionListener>& listener) {
        _listener = listener;
        _popupMenu->SetListener(listener);
    }

  protected:
    using RowSlot = typename List::RowSlot;

    const Ref<FriendActionPopupMenu>& Menu() const { return _popupMenu; }

    void WhenCreated() override {
        List::WhenCreated();
        _popupMenu->SetHiddenHandler(Action<>(this, [this] {
            if (RowSlot* const selected = this->SelectedRow()) selected->View->SetSelected(false);
        }));
    }
    void BindRow(RowSlot& slot) override {
        slot.View->SetActionListener(_listener);
        slot.View->Bind(slot.Model);
    }
    void OnRowSelected(RowSlot& slot, const PointerEvent* event) override {
        slot.View->SetSelected(true);
        _popupMenu->ShowFor(slot.Model,
                            event ? event->position : RectangleOf(*slot.View).ScreenRect().Center());
    }
    void OnRowDeselected(RowSlot& slot) override { slot.View->SetSelected(false); }

  private:
    Ref<FriendActionPopupMenu> _popupMenu;
    Ref<FriendActionListener> _listener;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
