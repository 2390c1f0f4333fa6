#include "engine/audio/AudioSource.h"

#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"

namespace Engine {

FIELDS(AudioSource, _clip, _loops, _spatialBlend, _volume, _playsOnCreation)

namespace {
constexpr float NearDistance = 1, FarDistance = 50;  // metres
}

void AudioSource::WhenCreated() {
    if (_playsOnCreation && _clip) Play();
}

Mixer::Sound AudioSource::Sound() const {
    const AudioSystem& system = AudioSystem::Current();
    const Mixer::Sound there = system.Spatialize(GetTransform()->Position(), NearDistance, FarDistance);
    const auto blend = [&](float everywhere, float placed) {
        return Lerp(everywhere, placed, _spatialBlend);
    };
    const float volume = _volume * system.ListenerVolume();
    return {.left = blend(1, there.left) * volume,
            .right = blend(1, there.right) * volume,
            .pitch = 1,
            .muffling = blend(0, there.muffling)};
}

Mixer::Voice AudioSource::StartClip(const AssetRef<AudioClip>& clip, bool loops) {
    AudioSystem& system = AudioSystem::Current();
    system.AddRecord({AudioSystem::Record::Kind::Started, clip->Name(), {}, GetTransform()->Position(), 0});
    return system.GetMixer().Start({clip.Shared(), Sound(), loops});
}

void AudioSource::Play() {
    Stop();
    if (_clip) _voice = StartClip(_clip, _loops);
}

void AudioSource::Stop() {
    AudioSystem::Current().GetMixer().Stop(_voice);
}
void AudioSource::PlayOneShot(const AssetRef<AudioClip>& clip) {
    StartClip(clip, false);
}
bool AudioSource::IsPlaying() const {
    return AudioSystem::Current().GetMixer().IsPlaying(_voice);
}
int AudioSource::TimeSamples() const {
    return AudioSystem::Current().GetMixer().Position(_voice);
}
void AudioSource::SetTimeSamples(int sample) {
    AudioSystem::Current().GetMixer().SetPosition(_voice, sample);
}

void AudioSource::EachLateFrame() {
    AudioSystem::Current().GetMixer().Change(_voice, Sound());
}

}  // namespace Engine
