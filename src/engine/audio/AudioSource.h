#pragma once

#include "engine/audio/AudioSystem.h"

namespace Engine {

/// Plays clips from its object: one at a time with Play, and any number in addition with PlayOneShot.
class AudioSource : public Component {
    REFLECTED(AudioSource, Component)

  public:
    const AssetRef<AudioClip>& Clip() const { return _clip; }
    void SetClip(AssetRef<AudioClip> clip) { _clip = std::move(clip); }
    bool Loops() const { return _loops; }
    void SetLoops(bool loops) { _loops = loops; }
    /// 0: the same everywhere; 1: from the object's position.
    float SpatialBlend() const { return _spatialBlend; }
    void SetSpatialBlend(float blend) { _spatialBlend = blend; }
    /// 0 to 1.
    float Volume() const { return _volume; }
    void SetVolume(float volume) { _volume = volume; }
    bool PlaysOnCreation() const { return _playsOnCreation; }
    void SetPlaysOnCreation(bool plays) { _playsOnCreation = plays; }

    /// Stops what an earlier Play has started.
    void Play();
    void Stop();
    void PlayOneShot(const AssetRef<AudioClip>& clip);
    bool IsPlaying() const;
    /// The position in the clip that Play has started, in samples. Once that has ended, it is 0, and setting
    /// it has no effect.
    int TimeSamples() const;
    void SetTimeSamples(int sample);

  protected:
    void WhenCreated() override;
    void EachLateFrame() override;
    void WhenDisabled() override { Stop(); }

  private:
    Mixer::Sound Sound() const;
    Mixer::Voice StartClip(const AssetRef<AudioClip>& clip, bool loops);

    AssetRef<AudioClip> _clip;
    bool _loops = false;
    float _spatialBlend = 0;
    float _volume = 1;
    bool _playsOnCreation = true;
    Mixer::Voice _voice = 0;
};

}  // namespace Engine
