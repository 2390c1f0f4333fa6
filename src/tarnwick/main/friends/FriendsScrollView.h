#pragma once

#include "tarnwick/main/friends/FriendsListOf.h"
#include "tarnwick/ui/ScrollView.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// A list of players who are all known in advance.
class FriendsScrollView : public FriendsListOf<ScrollView<FriendRowView, UserRef>> {
    using Base = FriendsListOf<ScrollView<FriendRowView, UserRef>>;
    REFLECTED(FriendsScrollView, Base)

  public:
    /// Returns the player whose menu is open, or null.
    UserRef PlayerOfMenu();

  protected:
    /// Also closes the menu, because its player may have changed or be gone.
    void OnRowDeselected(RowSlot& slot) override;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
