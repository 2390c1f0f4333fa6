#pragma once

#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/PaintList.h"
#include "engine/drawing/TextureDetail.h"

namespace Engine {

/// Draws paint lists over the content of a target, in as few calls as their textures allow:
///
///     painter.Begin(device.Screen());
///     for (const Widget& widget : widgets) painter.Draw(widget.list, widget.alpha);
///     painter.End();
class Painter {
  public:
    explicit Painter(GraphicsDevice& device);

    /// Set `isExclusive` if nothing else draws to the target. It is then cleared to black first, and not
    /// redrawn while the image stays the same, so that a static menu costs a phone next to nothing.
    void Begin(const RenderTarget& target, bool isExclusive = false);
    /// Later lists cover earlier ones. `alpha` fades the whole list, for groups that appear and disappear.
    void Draw(const PaintList& list, float alpha = 1);
    void End();

    /// The number of draw calls in the last frame.
    int DrawCalls() const { return _drawCalls; }

  private:
    bool IsSameAsLastFrame();
    void IndexQuads(size_t count);

    GraphicsDevice& _device;
    GpuProgram _program;
    int _scaleUniform, _straightUniform;
    GpuHandle _vertexArray, _vertexBuffer, _indexBuffer;
    size_t _indexedQuads = 0;
    TextureDetail _detail;

    const RenderTarget* _target = nullptr;
    std::vector<PaintList::Vertex> _vertices;
    std::vector<PaintList::Run> _runs;
    bool _isExclusive = false;

    // The last frame. Textures are stored as numbers only, so that they are freed when nothing else uses
    // them.
    using Look = std::array<size_t, 4>;
    std::vector<PaintList::Vertex> _lastVertices;
    std::vector<Look> _lastLooks;
    bool _wasExclusive = false;

    int _drawCalls = 0;
};

}  // namespace Engine
