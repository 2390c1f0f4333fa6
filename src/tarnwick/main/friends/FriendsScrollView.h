#pragma once

#include "tarnwick/main/friends/FriendsListOf.h"
#include "tarnwick/ui/ScrollView.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// A list of players who are all known already.
class FriendsScrollView : public FriendsListOf<ScrollView<FriendRowView, UserRef>> {
    using Base = FriendsListOf<ScrollView<FriendRowView, UserRef>>;
    REFLECTED(FriendsScrollView, Base)

  public:
    /// Null while no menu is open.
    UserRef PlayerOfMenu();

  protected:
    /// The menu closes as well: its player may have changed or gone.
    void OnRowDeselected(RowSlot& slot) override;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
