#include "tarnwick/main/friends/FriendsPagingScrollView.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendsPagingScrollView)

}  // namespace Vornhelm::Tarnwick::Main::Friends
