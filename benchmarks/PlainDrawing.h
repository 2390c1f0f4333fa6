#pragma once

#include "Measure.h"

/// How long the graphics driver takes for a picture like a match's, in ms: some 58,000 triangles with light,
/// a texture and shadows on 1280 x 720. Nothing of the engine is in it, so it takes longer only where the
/// machine does.
double DrawPlainly();

/// Holds a frame against that. The machine may be busy with other work for a while, so both are measured in
/// turn.
template <class Draw>
Result CompareWithDriver(Draw&& draw, double limit) {
    Result result{.value = 1e12, .unit = "ms", .yardstick = 1e12, .limit = limit};
    for (int round = 0; round < 3; round++) {
        result.yardstick = std::min(result.yardstick, DrawPlainly());
        result.value = std::min(result.value, Milliseconds(draw));
    }
    return result;
}
