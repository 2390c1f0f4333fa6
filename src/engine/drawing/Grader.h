#pragma once

#include <array>
#include <map>
#include <vector>

#include "engine/drawing/SceneView.h"
#include "engine/math/Vector4.h"

namespace Engine {

/// Factors of red, green and blue for each colour of the result, and a constant.
struct ColourMatrix {
    std::array<Vector4, 3> rows{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}};
};

/// Changes colours as GradingTables say.
///
/// A picture that has to be copied anyway, since its edges are smooth, changes exactly: both tables and the
/// way between them become one small cube of colours, so that a pixel costs one look into it. Everywhere else
/// a pass over the whole picture would cost more than all else on a slow device. There the matrix that comes
/// closest to the tables colours each surface while it is drawn, at no cost.
class Grader {
  public:
    explicit Grader(GraphicsDevice& device);

    ColourMatrix MatrixFor(const GradingTables& tables);
    /// Draws a picture to a target of the same size; with null in its own colours.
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
    int _size = 0;  // colours on each side of the cube
    /// What it was made of: identity and revision of both tables, and the blend.
    struct Source {
        unsigned table[2], blendTable[2];
        float blend;
        bool operator==(const Source&) const = default;
    } _source{};
    std::map<std::pair<unsigned, unsigned>, ColourMatrix> _matrices;  // by identity and revision of the table
    std::map<std::array<unsigned, 3>, std::vector<float>> _colours;   // the same, and the size of the cube
};

}  // namespace Engine
