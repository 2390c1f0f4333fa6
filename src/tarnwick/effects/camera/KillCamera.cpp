#include "tarnwick/effects/camera/KillCamera.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(PlayerDieEffect)
FIELDS(PlayerFocusEffect)
FIELDS(KillCamera)

Routine PlayerDieEffect::Play(Ref<Player::BipedMap>, Ref<Transform>) {
    co_return;
}
Routine PlayerFocusEffect::Play(Ref<Transform>, Ref<RawImage>) {
    co_return;
}

void KillCamera::WhenCreated() {
    _dieEffect = GetObject()->AddComponent<PlayerDieEffect>();
    _focusEffect = GetObject()->AddComponent<PlayerFocusEffect>();
}

}  // namespace Vornhelm::Tarnwick::Effects
