#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// Tells a new player what his hands can do, over everything beside it, while he plays. It can be closed once
/// he has had the time to read.
class TutorialView : public View {
    REFLECTED(TutorialView, View)

  public:
    /// When he begins a life: until he has closed it once on this device.
    static void ShowToNewPlayer(const Ref<Transform>& parent);
    void Close();

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    Routine CloseButtonRoutine();

    Ref<Button> _closeButton;
    Ref<SceneObject> _touchHints, _keyHints;  // for what he plays with now
    Ref<SceneObject> _weaponHint;             // one of those for touch

    static inline Ref<TutorialView> _instance;
    bool _canClose = false;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
