#include "tarnwick/main/friends/FriendsScrollView.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendsScrollView)

UserRef FriendsScrollView::PlayerOfMenu() {
    const RowSlot* const selected = Menu()->IsShown() ? SelectedRow() : nullptr;
    return selected ? selected->Model : nullptr;
}

void FriendsScrollView::OnRowDeselected(RowSlot& slot) {
    Base::OnRowDeselected(slot);
    Menu()->Hide();
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
