#include "tarnwick/game/voice/VoicePlayer.h"

#include <array>

#include "tarnwick/settings/AudioSettingsStore.h"

namespace Vornhelm::Tarnwick::Voice {

FIELDS(VoicePlayer)

void VoicePlayer::CreateSource() {
    _source = GetObject()->AddComponent<AudioSource>();
    _source->SetClip(std::make_shared<AudioClip>("Voice", RingSize, 1, SampleRate));
    _source->SetLoops(true);
    _source->SetPlaysOnCreation(false);
}

void VoicePlayer::Play(std::span<const float> samples) {
    if (samples.empty()) return;
    try {
        CheckOverrun();
        _writePosition = WriteSamples(samples, _writePosition);
        // If nothing arrives in time, play silence, not what was said a second ago.
        static constexpr std::array<float, PacketSize> silence{};
        WriteSamples(silence, _writePosition);
        if (!_source->IsPlaying() && _writePosition > MaxDelay) _source->Play();
        if (_source->IsPlaying() && Lag() > MaxDelay) {
            _source->SetTimeSamples(RingIndex::Back(_writePosition, MaxDelay, RingSize));
        }
    } catch (...) {
        ResetPlayback();
        throw;
    }
}

int VoicePlayer::WriteSamples(std::span<const float> samples, int position) {
    _source->Clip().Shared()->SetData(samples, position);  // continues at the start of the ring
    return RingIndex::Forward(position, int(samples.size()), RingSize);
}

int VoicePlayer::Lag() const {
    return RingIndex::Distance(_source->TimeSamples(), _writePosition, RingSize);
}

void VoicePlayer::CheckOverrun() {
    // The lag never gets this large, so the playback must have passed the end.
    if (_source->IsPlaying() && Lag() > MaxDelay) ResetPlayback();
}

void VoicePlayer::ResetPlayback() {
    _source->Stop();
    _writePosition = 0;
}

void VoicePlayer::EachFrame() {
    _source->SetVolume(Settings::AudioSettingsStore::Instance().Settings()->VoiceVolume);
    CheckOverrun();
}

}  // namespace Vornhelm::Tarnwick::Voice
