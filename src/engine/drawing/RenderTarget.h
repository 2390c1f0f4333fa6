#pragma once

#include "engine/drawing/GpuHandle.h"
#include "engine/drawing/Picture.h"

namespace Engine {

/// What can be drawn to: the screen or a texture with a depth buffer of its own.
class RenderTarget {
  public:
    enum class Depth { None, Buffer, Texture };

    RenderTarget() = default;
    /// A target of its own, whose picture can be used as a texture and be read back; also without a display.
    RenderTarget(int width, int height, Depth depth = Depth::Buffer, bool colour = true);
    /// One with several samples for each pixel, which makes edges smooth. CopyTo gives its picture to
    /// another.
    static RenderTarget WithSamples(int width, int height, int samples);

    int Width() const { return _width; }
    int Height() const { return _height; }
    unsigned Framebuffer() const { return _framebuffer.Id(); }
    unsigned ColourTexture() const { return _colour.Id(); }
    unsigned DepthTexture() const { return _depthTexture.Id(); }

    /// The pixels of a rectangle, counted from the bottom left.
    Picture Read(int x, int y, int width, int height) const;
    Picture Read() const { return Read(0, 0, _width, _height); }
    /// The whole picture, to one of the same size.
    void CopyTo(const RenderTarget& target) const;

  private:
    friend class GraphicsDevice;
    int _width = 0, _height = 0;
    GpuHandle _framebuffer, _colour, _colourBuffer, _depthBuffer, _depthTexture;
};

}  // namespace Engine
