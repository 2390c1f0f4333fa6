#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// A still of the killer, with which the death camera ends. It is shown behind `WhoKillView`.
class ScreenshotView : public View {
    REFLECTED(ScreenshotView, View)

  public:
    const Ref<RawImage>& GetImage() const { return _image; }
    void SetImage(const Ref<RawImage>& image) { _image = image; }

  protected:
    void WhenCreated() override;

  private:
    Ref<RawImage> _image;
};

}  // namespace Vornhelm::Tarnwick::Game
