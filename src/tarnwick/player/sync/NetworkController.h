#pragma once

#include "tarnwick/player/Controller.h"

namespace Vornhelm::Tarnwick::Player {

class CharacterPlayer;
struct PlayerSnapshot;

/// Sends a player's snapshots from the owner's client. On the other clients, receives them and passes them to
/// the player's CharacterPlayer.
class NetworkController : public Controller, public StreamObserver {
    REFLECTED(NetworkController, Controller)

  public:
    void OnObjectInstantiated(const Realtime::MessageInfo& info) override;
    void OnReset() override;
    void SetTeam(Game::Team team) override;
    void PostInitialize() override;
    void OnReturnToPool() override;

    // --- Sent to other clients: the bytes of a PlayerSnapshot ---

    void WriteStream(Realtime::List& values, const Realtime::MessageInfo& info) override;
    void ReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) override;

    /// The server time of the last snapshot that was written or read, at first that of the spawn; in seconds.
    double LastSerializeTime() const { return _lastSerializeTime; }

  private:
    Ref<CharacterPlayer> _characterPlayer;
    /// One more than CharacterPlayer keeps. Each record is reused when CharacterPlayer has dropped it.
    std::vector<std::shared_ptr<PlayerSnapshot>> _ring;
    size_t _next = 0;
    double _lastSerializeTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Player
