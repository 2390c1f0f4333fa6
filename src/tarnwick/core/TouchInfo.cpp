#include "tarnwick/core/TouchInfo.h"

#include "engine/system/Device.h"

namespace Vornhelm::Tarnwick {

Engine::Vector3 TouchInfo::LocalPosition() const {
    const Engine::Screen& screen = Engine::Device::Current().screen;
    const Engine::Vector2 size = Area->Size(), pivot = Area->Pivot();
    return {(Position.x / float(screen.width) - pivot.x) * size.x,
            (Position.y / float(screen.height) - pivot.y) * size.y, 0};
}

}  // namespace Vornhelm::Tarnwick
