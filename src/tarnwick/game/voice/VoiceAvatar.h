#pragma once

#include "tarnwick/game/voice/VoiceSamples.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Voice {

class VoicePlayer;

/// Sends its owner's voice to their team, whose clients play it. Every client has one for each player who may
/// speak, from a pool.
class VoiceAvatar : public NetworkBehavior, public IPoolable, public StreamObserver {
    REFLECTED(VoiceAvatar, NetworkBehavior)

  public:
    void OnCreated() override;
    void Initialize() override;
    void OnReturnToPool() override;

    void WriteStream(Realtime::List& values, const Realtime::MessageInfo& info) override;
    void ReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) override;

  protected:
    void EachFrame() override;

  private:
    void SetSpeaker(const RoomPlayer& speaker);

    Ref<VoicePlayer> _player;
    RoomPlayer _speaker;  // the owner, while speaking
    double _lastPacketTime = 0;
    uint32_t _lastNumber = 0;
    Samples _lastSamples;
};

}  // namespace Vornhelm::Tarnwick::Voice
