#pragma once

#include <array>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {
class CharacterPlayer;
class PlayerController;
struct PlayerSnapshot;
}  // namespace Vornhelm::Tarnwick::Player

namespace Vornhelm::Tarnwick::Test {

/// Makes five other characters repeat what one player does. The player's snapshots are written to bytes and
/// read again, as between two clients, but do not pass through the network.
class TestPlayerSync : public Component {
    REFLECTED(TestPlayerSync, Component)

  public:
    using PlayerRef = Ref<Player::PlayerController>;
    using Receivers = std::array<Ref<Player::CharacterPlayer>, 5>;

    void SetPlayers(const PlayerRef& source, const Receivers& receivers);
    /// In seconds; infinite for a rate of 0.
    float SendInterval() const { return 1 / float(_sendRate); }
    /// Returns the source's current snapshot as it arrives on other clients.
    std::shared_ptr<Player::PlayerSnapshot> CreateSnapshot() const;

  protected:
    void EachFrame() override;

  private:
    PlayerRef _player;
    Receivers _characterPlayers;
    int _sendRate = 10;  // snapshots per second

    double _lastSendTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Test
