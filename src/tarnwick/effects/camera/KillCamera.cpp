#include "tarnwick/effects/camera/KillCamera.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(KillCamera)

void KillCamera::WhenCreated() {
    const Ref<SceneObject> camera = Camera::Main()->GetObject();
    _dieEffect = camera->AddComponent<PlayerDieEffect>();
    _focusEffect = camera->AddComponent<PlayerFocusEffect>();
}

}  // namespace Vornhelm::Tarnwick::Effects
