#pragma once

#include "Measure.h"

/// Returns how long the graphics driver takes to draw a picture like that of a match, in ms: about 58,000
/// triangles with light, a texture and shadows, at 1280 x 720. The engine takes no part, so only a slower
/// machine takes longer.
double MeasurePlainDrawing();

/// Compares the time that `draw` takes with that of MeasurePlainDrawing. They are measured in turn, because
/// the machine may be busy with other work for a while.
template <class Draw>
Result CompareWithDriver(Draw&& draw, double limit) {
    Result result{.value = 1e12, .unit = "ms", .yardstick = 1e12, .limit = limit};
    for (int round = 0; round < 3; round++) {
        result.yardstick = std::min(result.yardstick, MeasurePlainDrawing());
        result.value = std::min(result.value, Milliseconds(draw));
    }
    return result;
}
