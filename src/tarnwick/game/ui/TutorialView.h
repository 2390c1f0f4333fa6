#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// What a new player reads before he plays, over everything beside it. It can be closed once he has had the
/// time to read.
class TutorialView : public View {
    REFLECTED(TutorialView, View)

  public:
    void Close() { Destroy(GetObject()); }

  protected:
    void WhenCreated() override;

  private:
    Routine CloseButtonRoutine();

    Ref<Button> _closeButton;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
