#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/scene/Layers.h"

namespace Engine {

/// A mesh, or a part of it, at its position in the world. Mesh and material are always set and stay valid
/// until the frame has been drawn.
struct DrawItem {
    const Mesh* mesh = nullptr;
    int part = Mesh::AllParts;
    const Material* material = nullptr;
    Matrix4 matrix;  // from the mesh to the world
    /// The same for each bone of a skinned mesh, in the order of its bone names.
    std::span<const Matrix4> bones;
    Bounds bounds;  // in the world
    int layer = 0;
    bool castsShadow = true;
    const Mesh* shadowMesh = nullptr;  // a simpler one on the same bones that casts the shadow for all parts
    bool receivesShadow = true;
    uint64_t id = 0;  // the same in each frame, to identify what is kept between frames
    /// The light source of a lens flare. The flare covers everything around it, but only while the source is
    /// visible.
    std::optional<Vector3> source;

    /// Whether a cell of the mesh belongs to the part that this item shows.
    bool Shows(const Mesh::Cell& cell) const { return part == Mesh::AllParts || part == cell.part; }
};

/// The light, sky and fog of a scene, as set by the component Surroundings.
struct Lighting {
    Vector3 sunDirection{0.4f, -0.8f, 0.45f};  // the direction in which its light travels
    Color sunColor{1, 0.95f, 0.85f};
    float sunStrength = 0.9f;
    Color skyLight{0.6f, 0.66f, 0.75f};     // ambient light from above, in the sun and in the shadow
    Color groundLight{0.48f, 0.44f, 0.4f};  // ambient light from below
    float shadowStrength = 1;               // 0 draws no shadows

    Color zenith{0.24f, 0.44f, 0.72f};  // the sky's colours, from top to bottom
    Color horizon{0.75f, 0.82f, 0.88f};
    Color ground{0.4f, 0.38f, 0.35f};

    Color fogColor{0.72f, 0.78f, 0.83f};
    float fogDistance = 250;  // in metres, where fog hides about two thirds; 0: no fog
};

/// Changes the colours of everything that a camera shows, using a table.
///
/// A table is a texture of square slices side by side, usually 16 or 32. A slice is as many pixels wide and
/// high as there are slices. Blue increases from slice to slice; within a slice, red increases to the right
/// and green upwards.
struct GradingTables {
    const Texture* table = nullptr;       // null: unchanged colours
    const Texture* blendTable = nullptr;  // the table to blend to; null: unchanged colours
    float blend = 0;                      // 0 is the table alone, 1 the blend table alone
};

/// Returns a table that changes nothing, as a starting point for a new one.
std::shared_ptr<Texture> MakeNeutralGradingTable(int size = 16);

struct SceneView {
    Vector3 position;
    Quaternion rotation;
    float fieldOfView = 60;  // vertical, in degrees
    float nearest = 0.05f;   // metres
    float farthest = 500;
    float aspect = 16.0f / 9;
    Layers::Mask layers = Layers::All;
    /// Whether the sky is drawn behind everything else. Otherwise, the view is drawn over the existing image.
    bool drawsSky = true;
    GradingTables grading;  // ignored if the sky is not drawn
    /// What the camera's command lists draw, after everything opaque.
    std::vector<DrawItem> commands;

    Matrix4 WorldToView() const;
    Matrix4 WorldToClip() const;
};

}  // namespace Engine
