#pragma once

#include "tarnwick/effects/camera/PlayerDieEffect.h"
#include "tarnwick/effects/camera/PlayerFocusEffect.h"

namespace Vornhelm::Tarnwick::Effects {

/// Adds the two effects that follow a player's death to the main camera, and holds them.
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
