#include "engine/canvas/Spinner.h"

#include "engine/scene/Clock.h"

namespace Engine {

FIELDS(Spinner, _turnsPerSecond)

void Spinner::EachFrame() {
    const float angle = Repeat(-360 * float(std::fmod(_turnsPerSecond * Clock::Time(), 1)), 360);
    GetTransform()->SetLocalEulerAngles({0, 0, angle});
}

}  // namespace Engine
