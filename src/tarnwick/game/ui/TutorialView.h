#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// Explains the controls to new players while they play, with hints for the main touch controls, or a list of
/// keys. On touch screens, the button to close it only appears after enough time to read it.
class TutorialView : public View {
    REFLECTED(TutorialView, View)

  public:
    /// Called when the player spawns. Shows the view until the player has closed it once on this device.
    static void ShowToNewPlayer(const Ref<Transform>& parent);
    void Close();

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    Routine CloseButtonRoutine();

    Ref<Button> _closeButton;
    Ref<SceneObject> _touchHints, _keyHints;  // at most one of them is visible
    Ref<SceneObject> _weaponHint;             // one of the touch hints

    static inline Ref<TutorialView> _instance;
    bool _canClose = false;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
