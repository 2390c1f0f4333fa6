#pragma once

#include <array>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {
class CharacterPlayer;
class PlayerController;
struct PlayerSnapshot;
}  // namespace Vornhelm::Tarnwick::Player

namespace Vornhelm::Tarnwick::Test {

/// Shows what one player does once more by five others, over everything that lies between two games but the
/// network: his snapshots are written to bytes and read again.
class TestPlayerSync : public Component {
    REFLECTED(TestPlayerSync, Component)

  public:
    using PlayerRef = Ref<Player::PlayerController>;
    using Receivers = std::array<Ref<Player::CharacterPlayer>, 5>;

    void SetPlayers(const PlayerRef& source, const Receivers& receivers);
    /// In seconds; endless for a rate of 0.
    float SendInterval() const { return 1 / float(_sendRate); }
    /// What the source does now, as it arrives elsewhere.
    std::shared_ptr<Player::PlayerSnapshot> CreateSnapshot() const;

  protected:
    void EachFrame() override;

  private:
    PlayerRef _player;
    Receivers _characterPlayers;
    int _sendRate = 10;  // snapshots a second

    double _lastSendTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Test
