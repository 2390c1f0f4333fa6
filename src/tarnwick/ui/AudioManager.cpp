#include "tarnwick/ui/AudioManager.h"

#include "tarnwick/core/ResourceLoader.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(ViewAudioClips, _clickClip, _rewardClip)
FIELDS(AudioManager)

void AudioManager::WhenCreated() {
    _clips = ResourceLoader::Load<ViewAudioClips>("Settings/ViewAudioClips");
    _source = GetObject()->AddComponent<AudioSource>();
    _source->SetLoops(false);
    _source->SetSpatialBlend(0);
    _source->SetPlaysOnCreation(false);
}

}  // namespace Vornhelm::Tarnwick::UI
