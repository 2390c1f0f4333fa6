#pragma once

#include "tarnwick/effects/camera/PlayerDieEffect.h"
#include "tarnwick/effects/camera/PlayerFocusEffect.h"

namespace Vornhelm::Tarnwick::Effects {

/// Adds two effects to the main camera, which are played after the player's death.
class KillCamera : public Component {
    REFLECTED(KillCamera, Component)

  public:
    const Ref<PlayerDieEffect>& DieEffect() const { return _dieEffect; }
    const Ref<PlayerFocusEffect>& FocusEffect() const { return _focusEffect; }

  protected:
    void WhenCreated() override;

  private:
    Ref<PlayerDieEffect> _dieEffect;
    Ref<PlayerFocusEffect> _focusEffect;
};

}  // namespace Vornhelm::Tarnwick::Effects
