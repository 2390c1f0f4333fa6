#include "tarnwick/main/messages/PartyInvites.h"

#include <vector>

#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Messages {

OrderedMap<std::string, PartyInvites::InviteRef>& PartyInvites::CurrentInvites() {
    static std::string invited;
    static OrderedMap<std::string, InviteRef> pending;
    const std::string player = Skerrow::Instance()->GetLocalPlayer()->Id();
    if (std::exchange(invited, player) != player) pending.Clear();
    return pending;
}

Event<>& PartyInvites::Changed() {
    static auto* const event = new Event<>;
    return *event;
}

bool PartyInvites::Add(const InviteRef& invite) {
    const bool isFirst = !CurrentInvites().Remove(invite->Sender->Id());
    CurrentInvites().Add(invite->Sender->Id(), invite);  // as the latest one
    DropOldOnes();
    Changed().Raise();
    return isFirst;
}

void PartyInvites::DropOldOnes() {
    constexpr size_t most = 10;  // strangers' invitations are listed above the conversations
    std::vector<std::string> strangers = CurrentInvites().Keys();
    std::erase_if(strangers, [](const std::string& id) { return Skerrow::Instance()->IsFriend(id); });
    for (size_t i = 0; i + most < strangers.size(); i++) CurrentInvites().Remove(strangers[i]);
}

void PartyInvites::Forget(const std::string& lobbyId) {
    OrderedMap<std::string, InviteRef>& invites = CurrentInvites();
    const size_t count = invites.Count();
    for (const auto& [id, invite] : invites) {
        if (invite->LobbyId == lobbyId) invites.Remove(id);
    }
    if (invites.Count() != count) Changed().Raise();
}

}  // namespace Vornhelm::Tarnwick::Main::Messages
