#include "tarnwick/test/TestPlayerSync.h"

#include "engine/scene/Clock.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/sync/CharacterPlayer.h"

namespace Vornhelm::Tarnwick::Test {

FIELDS(TestPlayerSync, _player, _characterPlayers, _sendRate)

void TestPlayerSync::SetPlayers(const PlayerRef& source, const Receivers& receivers) {
    _player = source;
    _characterPlayers = receivers;
}

std::shared_ptr<Player::PlayerSnapshot> TestPlayerSync::CreateSnapshot() const {
    const Bytes sent = WriteMessage(*_player->CreateSnapshot());
    return std::make_shared<Player::PlayerSnapshot>(ReadMessage<Player::PlayerSnapshot>(sent));
}

void TestPlayerSync::EachFrame() {
    if (!_player || Clock::Time() - _lastSendTime <= SendInterval()) return;
    _lastSendTime = Clock::Time();
    const auto snapshot = CreateSnapshot();
    for (const Ref<Player::CharacterPlayer>& player : _characterPlayers) player->AddSnapshot(snapshot);
}

}  // namespace Vornhelm::Tarnwick::Test
