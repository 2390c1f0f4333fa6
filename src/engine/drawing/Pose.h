#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/math/Matrix4.h"

namespace Engine {

/// A pose in the shaders' format: the upper three rows of a matrix, whose fourth row is always (0, 0, 0, 1).
using PoseRows = std::array<float, 12>;

inline PoseRows ToRows(const Matrix4& matrix) {
    PoseRows rows;
    for (int row = 0; row < 3; row++) {
        for (int column = 0; column < 4; column++) rows[row * 4 + column] = matrix.At(row, column);
    }
    return rows;
}

/// The maximum number of bones per mesh, which every phone has room for.
inline constexpr int MaxBones = 64;

struct DrawItem;
/// Sets the uniform `poses` of the current program.
void SetPoses(int uniform, const DrawItem& item);

/// GLSL: `poses` as above, and ReadPose, which returns the pose of a vertex: that of the mesh, or the
/// weighted poses of its bones.
inline constexpr const char* PoseShader = R"(
#ifdef SKINNED
layout(location = 4) in vec2 weights;
layout(location = 5) in uvec2 bones;
uniform vec4 poses[192];
void ReadPose(out vec4 x, out vec4 y, out vec4 z) {
    ivec2 at = ivec2(bones) * 3;
    x = poses[at.x] * weights.x + poses[at.y] * weights.y;
    y = poses[at.x + 1] * weights.x + poses[at.y + 1] * weights.y;
    z = poses[at.x + 2] * weights.x + poses[at.y + 2] * weights.y;
}
#else
uniform vec4 poses[3];
void ReadPose(out vec4 x, out vec4 y, out vec4 z) {
    x = poses[0];
    y = poses[1];
    z = poses[2];
}
#endif
)";
static_assert(MaxBones * 3 == 192, "PoseShader has room for a different number of bones");

}  // namespace Engine
