#pragma once

namespace Engine {

/// The locations of vertex data in all shaders that draw meshes: "layout(location = …)".
namespace VertexSlots {
enum : int { Position, Normal, Uv, Colour, Weights, Bones };
}

}  // namespace Engine
