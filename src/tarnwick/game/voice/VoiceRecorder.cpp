#include "tarnwick/game/voice/VoiceRecorder.h"

#include "engine/audio/Microphone.h"

namespace Vornhelm::Tarnwick::Voice {

FIELDS(VoiceRecorder)

void VoiceRecorder::StartSpeaking() {
    if (IsRecording()) return;
    _clip = Microphone::Start(RingSize / SampleRate, SampleRate);
    if (_clip && _clip->Channels() > 1) StopSpeaking();
}

void VoiceRecorder::StopSpeaking() {
    if (!_clip) return;
    Microphone::End();
    _clip = nullptr;
}

bool VoiceRecorder::IsRecording() const {
    return _clip && Microphone::IsRecording();
}

Samples VoiceRecorder::GetSamples() {
    if (!IsRecording()) return {};
    const int position = Microphone::Position();
    int count = RingIndex::Distance(_readPosition, position, RingSize);
    if (count > MaxDelay) {
        count = PacketSize;
        _readPosition = RingIndex::Back(position, count, RingSize);
    }
    Samples samples(static_cast<size_t>(count));
    _clip->GetData(samples, _readPosition);
    _readPosition = RingIndex::Forward(_readPosition, count, RingSize);
    return samples;
}

}  // namespace Vornhelm::Tarnwick::Voice
