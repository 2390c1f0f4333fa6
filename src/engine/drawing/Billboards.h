#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Texture.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"

namespace Engine {

/// Builds a mesh of rectangles, such as particles that face the viewer.
class Billboards {
  public:
    /// `right` and `up` reach from the centre to the edges.
    void Add(const Vector3& centre, const Vector3& right, const Vector3& up, const Color& colour,
             const Rect& part = {0, 0, 1, 1});
    void WriteTo(Mesh& mesh) const;

    /// A white spot that fades towards its edge, for particles, glares and blob shadows.
    static const AssetRef<Texture>& SoftSpot();

  private:
    std::vector<Vector3> _vertices;
    std::vector<Vector2> _uvs;
    std::vector<Mesh::Colour> _colours;
};

}  // namespace Engine
