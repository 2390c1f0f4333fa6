#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// The last picture of a life, shown behind the view of the killer.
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
