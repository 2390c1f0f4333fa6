#pragma once

#include "tarnwick/main/friends/FriendsListOf.h"
#include "tarnwick/ui/PagingScrollView.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// A list of players that the service sends page by page.
class FriendsPagingScrollView : public FriendsListOf<PagingScrollView<FriendRowView, UserRef>> {
    using Base = FriendsListOf<PagingScrollView<FriendRowView, UserRef>>;
    REFLECTED(FriendsPagingScrollView, Base)
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
