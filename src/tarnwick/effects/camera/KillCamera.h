#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {
class BipedMap;
}

namespace Vornhelm::Tarnwick::Effects {

/// The camera stays with the dead body and looks at it from the killer's side, while the colours fade.
class PlayerDieEffect : public Component {
    REFLECTED(PlayerDieEffect, Component)

  public:
    /// Ends with the effect. Whoever plays it waits for that.
    Routine Play(Ref<Player::BipedMap> character, Ref<Transform> killer);
};

/// The camera flies to a character, and shows a still of him at the end.
class PlayerFocusEffect : public Component {
    REFLECTED(PlayerFocusEffect, Component)

  public:
    Routine Play(Ref<Transform> character, Ref<RawImage> screenshotBackground);
};

/// Holds the two effects with which a death of the own player ends, beside the main camera.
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
