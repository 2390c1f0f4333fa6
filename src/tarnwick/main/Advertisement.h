#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/BackKey.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main {

/// Shows an advertisement over the menu. Its contents come from the service, and the player can skip it after
/// a countdown.
class Advertisement : public View {
    REFLECTED(Advertisement, View)

  public:
    /// The picture appears once it is downloaded.
    void Show() override;

  protected:
    void WhenCreated() override;
    void EachFrame() override { BackKey::Press(_skipButton); }

  private:
    void Fill();
    Task<> LoadBanner(std::string address);
    Routine CountdownRoutine(int seconds);
    void OnGoClicked();

    Ref<Image> _progress;
    Ref<RawImage> _banner;
    Ref<Label> _description;
    Ref<Label> _title;
    Ref<Label> _skipDescription;
    Ref<Label> _goDescripiton;
    Ref<Button> _skipButton;
    Ref<Button> _goButton;
    Ref<SceneObject> _loadIndicator;
};

}  // namespace Vornhelm::Tarnwick::Main
