#include "tarnwick/player/camera/MainCamera.h"

namespace Vornhelm::Tarnwick {

FIELDS(MainCamera)

Ref<MainCamera> MainCamera::Instance() {
    if (!_instance) throw InvalidOperationError("the scene has no main camera");
    return _instance;
}

void MainCamera::WhenCreated() {
    _instance = this;
}

}  // namespace Vornhelm::Tarnwick
