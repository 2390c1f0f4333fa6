#include "engine/scene/Clock.h"

#include <algorithm>

#include "engine/scene/WorldData.h"

namespace Engine {

double Clock::Time() {
    return WorldData::Current().time;
}
float Clock::FrameTime() {
    const WorldData& data = WorldData::Current();
    return data.isInPhysicsStep ? PhysicsStepLength : std::min(data.lastFrameLength, MaxFrameTime);
}
float Clock::UnscaledFrameTime() {
    return WorldData::Current().lastFrameLength;
}
int Clock::FrameCount() {
    return WorldData::Current().frame;
}

}  // namespace Engine
