#pragma once

#include "engine/drawing/SceneView.h"

namespace Engine {

/// Changes the colours of finished pictures as GradingTables say.
///
/// Both tables and the way between them become one small cube of colours, so that a pixel costs one look into
/// it. Most drivers let a shader read what it draws over; then the picture stays where it is.
class Grader {
  public:
    explicit Grader(GraphicsDevice& device);

    bool WorksInPlace() const { return _inPlace.program ? true : false; }
    void GradeInPlace(const RenderTarget& target, const GradingTables& tables);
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

    GraphicsDevice& _device;
    Program _plain, _graded, _inPlace;
    GpuHandle _emptyVertexArray;

    GpuHandle _cube;
    int _size = 0;  // colours on each side of the cube
    /// What it was made of: identity and revision of both tables, and the blend.
    struct Source {
        unsigned table[2], blendTable[2];
        float blend;
        bool operator==(const Source&) const = default;
    } _source{};
};

}  // namespace Engine
