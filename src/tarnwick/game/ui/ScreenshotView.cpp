#include "tarnwick/game/ui/ScreenshotView.h"

#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(ScreenshotView)

void ScreenshotView::WhenCreated() {
    _image = ComponentExtensions::GetRequiredComponent<RawImage>(Ref<Component>(this));
}

}  // namespace Vornhelm::Tarnwick::Game
