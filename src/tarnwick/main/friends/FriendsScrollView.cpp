#include "tarnwick/main/friends/FriendsScrollView.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendsScrollView)

void FriendsScrollView::OnRowDeselected(RowSlot& slot) {
    Base::OnRowDeselected(slot);
    Menu()->Hide();
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
