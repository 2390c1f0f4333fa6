#pragma once

#include "tarnwick/game/voice/VoiceSamples.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Voice {

class VoicePlayer;

/// Carries the voice of its owner to the others. Every client has one of each player who may speak, from a
/// pool; only those of his team get what he says.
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
    RoomPlayer _speaker;  // its owner while something comes from him
    double _lastPacketTime = 0;
    uint32_t _lastNumber = 0;
    Samples _lastSamples;
};

}  // namespace Vornhelm::Tarnwick::Voice
