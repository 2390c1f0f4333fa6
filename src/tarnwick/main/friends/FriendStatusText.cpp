#include "tarnwick/main/friends/FriendStatusText.h"

#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

std::string FriendStatusText::Describe(const Brannic::BackendPlayer& player) {
    using Brannic::OnlineStatus;
    using Terms = LocalizationTerms::Lists;
    const OnlineStatus status = player.GetOnlineStatus();
    if (status == OnlineStatus::StateOffline) return Terms::Text2().value_or("");
    if (status == OnlineStatus::StateAway) return Terms::Text3().value_or("");
    const std::shared_ptr<const Brannic::PlayInGame> game = player.GetPlayInGame();
    if (!game) return Terms::Text1().value_or("");
    if (game->GameRoom) return DescribeRoom(game->GameRoom->RoomName);
    return (game->LobbyId.empty() ? Terms::Text4() : Terms::Text5()).value_or("");
}

std::string FriendStatusText::DescribeRoom(const std::string& roomName) {
    using Modes = LocalizationTerms::Category11;
    static constexpr std::pair<const char*, LocalizationTerms::Text (*)()> modes[] = {
        {"Deathmatch", &Modes::Text1}, {"Defuse", &Modes::Text2}, {"ArmsRace", &Modes::Text3}};
    const std::string playing = LocalizationTerms::Lists::Text6().value_or("");
    for (const auto& [marker, name] : modes) {
        if (roomName.find(marker) != std::string::npos) return playing + " (" + name().value_or("") + ")";
    }
    return playing;
}

}  // namespace Vornhelm::Tarnwick
