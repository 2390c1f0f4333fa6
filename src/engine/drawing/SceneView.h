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

/// One mesh, or a part of it, at its place in the world. Mesh and material are always set, and outlive the
/// drawing of the frame.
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
    const Mesh* shadowMesh = nullptr;  // a simpler one on the same bones that throws the shadow for all parts
    bool receivesShadow = true;
    uint64_t id = 0;  // the same in each frame, for what is kept between frames
    /// Light that spreads in the eye: it covers whatever stands around it, but only while its source is seen.
    std::optional<Vector3> source;

    /// Whether a cell of its mesh lies in its part.
    bool Shows(const Mesh::Cell& cell) const { return part == Mesh::AllParts || part == cell.part; }
};

/// The light and air of a level; the component Surroundings states them.
struct Lighting {
    Vector3 sunDirection{0.4f, -0.8f, 0.45f};  // where its light goes
    Color sunColor{1, 0.95f, 0.85f};
    float sunStrength = 0.9f;
    Color skyLight{0.6f, 0.66f, 0.75f};     // from above, where the sun does not reach
    Color groundLight{0.48f, 0.44f, 0.4f};  // from below
    float shadowStrength = 1;               // 0 draws no shadows

    Color zenith{0.24f, 0.44f, 0.72f};  // the sky's colours, from above to below
    Color horizon{0.75f, 0.82f, 0.88f};
    Color ground{0.4f, 0.38f, 0.35f};

    Color fogColor{0.72f, 0.78f, 0.83f};
    float fogDistance = 250;  // metres at which about two thirds are lost in it; 0 is clear air
};

/// Changes the colours of a camera's whole picture by a table.
///
/// The table is a texture of square slices side by side, 16 or 32 of them and as many pixels high. From slice
/// to slice blue rises, within a slice red rises to the right and green upwards.
struct GradingTables {
    const Texture* table = nullptr;       // none: colours stay
    const Texture* blendTable = nullptr;  // what it blends to; none: colours as they are
    float blend = 0;                      // 0 is the table alone, 1 what it blends to
};

/// The table that changes nothing, to start a new one from.
std::shared_ptr<Texture> MakeNeutralGradingTable(int size = 16);

/// A look into the scene.
struct SceneView {
    Vector3 position;
    Quaternion rotation;
    float fieldOfView = 60;  // vertical, in degrees
    float nearest = 0.05f;   // metres
    float farthest = 500;
    float aspect = 16.0f / 9;
    Layers::Mask layers = Layers::All;
    /// Fills the picture with the sky first. Otherwise it draws over what is there, in front of it.
    bool drawsSky = true;
    GradingTables grading;
    /// Drawn after all opaque things, each with the material given here.
    std::vector<DrawItem> commands;

    Matrix4 WorldToView() const;
    Matrix4 WorldToClip() const;
};

}  // namespace Engine
