#pragma once

#include <array>
#include <map>
#include <vector>

#include "engine/drawing/SceneView.h"
#include "engine/math/Vector4.h"

namespace Engine {

/// The factors of red, green and blue for each channel of the result, and a constant.
struct ColourMatrix {
    std::array<Vector4, 3> rows{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}};
};

/// Changes colours as described by GradingTables.
///
/// An anti-aliased image has to be copied anyway, so its colours are graded exactly: both tables and the
/// blend between them are combined into one small colour cube, so that a pixel costs one texture look-up.
/// Without anti-aliasing, a pass over the whole image would cost more than everything else on a slow device.
/// Instead, the colour matrix that comes closest to the tables is applied to surfaces while they are drawn,
/// at little cost.
class Grader {
  public:
    explicit Grader(GraphicsDevice& device);

    ColourMatrix MatrixFor(const GradingTables& tables);
    /// Draws an image to a target of the same size. Null keeps the colours.
    void Copy(const RenderTarget& source, const RenderTarget& target, const GradingTables* tables);

  private:
    struct Program {
        GpuProgram program;
        int scale = -1;
    };
    Program MakeProgram(const std::vector<std::string>& defines) const;
    void Draw(const RenderTarget& target, const Program& program, const GradingTables* tables);
    void BindCube(const GradingTables& tables);
    const ColourMatrix& MatrixOf(const Texture* table);
    const std::vector<float>& ColoursOf(const Texture* table, int size);

    GraphicsDevice& _device;
    Program _plain, _graded;
    GpuHandle _emptyVertexArray;

    GpuHandle _cube;
    int _size = 0;  // colours along each side of the cube
    /// What the cube was made from: identity and revision of both tables, and the blend.
    struct Source {
        unsigned table[2], blendTable[2];
        float blend;
        bool operator==(const Source&) const = default;
    } _source{};
    std::map<std::pair<unsigned, unsigned>, ColourMatrix> _matrices;  // by the table's identity and revision
    std::map<std::array<unsigned, 3>, std::vector<float>> _colours;   // the same, and the cube's size
};

}  // namespace Engine
