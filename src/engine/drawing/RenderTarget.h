#pragma once

#include "engine/drawing/GpuHandle.h"
#include "engine/drawing/Picture.h"

namespace Engine {

/// Something that can be drawn to: the screen, or an image in memory.
class RenderTarget {
  public:
    enum class Depth { None, Buffer, Texture };

    RenderTarget() = default;
    /// Creates a target whose image can be used as a texture and read back, even without a display.
    RenderTarget(int width, int height, Depth depth = Depth::Buffer, bool colour = true);
    /// Creates a target with several samples per pixel, for anti-aliasing. Use CopyTo to get its image.
    static RenderTarget WithSamples(int width, int height, int samples);

    int Width() const { return _width; }
    int Height() const { return _height; }
    unsigned Framebuffer() const { return _framebuffer.Id(); }
    unsigned ColourTexture() const { return _colour.Id(); }
    unsigned DepthTexture() const { return _depthTexture.Id(); }

    /// Reads the pixels of a rectangle, measured from the bottom left.
    Picture Read(int x, int y, int width, int height) const;
    Picture Read() const { return Read(0, 0, _width, _height); }
    /// Copies the whole image to a target of the same size.
    void CopyTo(const RenderTarget& target) const;

  private:
    friend class GraphicsDevice;
    int _width = 0, _height = 0;
    GpuHandle _framebuffer, _colour, _colourBuffer, _depthBuffer, _depthTexture;
};

}  // namespace Engine
