#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main {

/// Covers the screen while the game signs in and the menu starts, with a line that says what is happening.
class SplashScreen : public View {
    REFLECTED(SplashScreen, View)

  public:
    /// Hides the line: call ShowProgress afterwards.
    void Show() override;
    /// Does not show the splash screen itself.
    void ShowProgress(const std::string& text);

  private:
    Ref<SceneObject> _progress;
    Ref<Label> _progressText;
};

}  // namespace Vornhelm::Tarnwick::Main
