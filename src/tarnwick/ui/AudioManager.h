#pragma once

#include "engine/audio/AudioSource.h"
#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick::UI {

/// The sounds of the interface.
class ViewAudioClips : public Asset {
    REFLECTED(ViewAudioClips, Asset)

  public:
    const AssetRef<AudioClip>& ClickClip() const { return _clickClip; }
    const AssetRef<AudioClip>& RewardClip() const { return _rewardClip; }

  private:
    AssetRef<AudioClip> _clickClip;
    AssetRef<AudioClip> _rewardClip;
};

/// Plays the sounds of the interface, which may overlap.
class AudioManager : public LazySingleton<AudioManager> {
    REFLECTED(AudioManager, LazySingleton<AudioManager>)

  public:
    void Play(const AssetRef<AudioClip>& clip) { _source->PlayOneShot(clip); }
    /// For taps on buttons, rows and menu items.
    void PlayClick() { Play(_clips->ClickClip()); }
    /// For rewards that are being shown, for example after a match.
    void PlayReward() { Play(_clips->RewardClip()); }

    const AssetRef<ViewAudioClips>& Clips() const { return _clips; }
    void SetClips(AssetRef<ViewAudioClips> clips) { _clips = std::move(clips); }

  protected:
    void WhenCreated() override;

  private:
    Ref<AudioSource> _source;
    AssetRef<ViewAudioClips> _clips;
};

}  // namespace Vornhelm::Tarnwick::UI
