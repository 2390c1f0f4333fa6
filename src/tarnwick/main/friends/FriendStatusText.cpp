#include "tarnwick/main/friends/FriendStatusText.h"

#include <algorithm>

#include "tarnwick/backend/client/models/BackendUser.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

std::string FriendStatusText::Describe(const Brannic::BackendUser& player) {
    using Brannic::OnlineStatus;
    using Terms = LocalizationTerms::Lists;
    const OnlineStatus status = player.GetOnlineStatus();
    if (status == OnlineStatus::StateOffline) return Terms::Text2().value_or("");
    if (status == OnlineStatus::StateAway) return Terms::Text3().value_or("");
    const std::shared_ptr<const Brannic::PlayInGame> game = player.GetPlayInGame();
    if (!game) return Terms::Text1().value_or("");
    if (game->GameRoom) return DescribeRoom(game->GameRoom->RoomName);
    if (!game->LobbyId.empty()) return Terms::Text5().value_or("");
    // For strangers, the service only reports whether they are online, not what they are doing.
    const bool isFriend = player.Relationship() == Brannic::Friends::RelationshipStatus::Friend;
    return (isFriend ? Terms::Text4() : Terms::Text1()).value_or("");
}

std::string FriendStatusText::DescribeRoom(const std::string& roomName) {
    const std::string playing = LocalizationTerms::Lists::Text6().value_or("");
    std::string mode;
    for (const std::string& known : Game::GameModes::Names()) {
        // One mode's name may be part of another's, so the longest match counts.
        if (roomName.find(known) != std::string::npos && known.size() > mode.size()) mode = known;
    }
    return mode.empty() ? playing : playing + " (" + Game::GameModes::GetLocalizedName(mode) + ")";
}

std::string FriendStatusText::Counter(std::string_view format,
                                      const std::vector<std::shared_ptr<Brannic::BackendUser>>& friends) {
    const auto online = std::ranges::count(friends, Brannic::OnlineStatus::StateOnline,
                                           [](const auto& one) { return one->GetOnlineStatus(); });
    return Format(format, online, friends.size(), LocalizationTerms::Lists::Text1());
}

}  // namespace Vornhelm::Tarnwick
