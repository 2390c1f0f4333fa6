#include "engine/drawing/RenderTarget.h"

#include <epoxy/gl.h>

#include <string>

#include "engine/drawing/GraphicsDevice.h"
#include "engine/runtime/Error.h"

namespace Engine {

RenderTarget::RenderTarget(int width, int height, Depth depth, bool colour) : _width(width), _height(height) {
    if (width <= 0 || height <= 0) throw ArgumentError("a render target needs a size above zero");
    GraphicsDevice& device = GraphicsDevice::CurrentOrNew();
    _framebuffer = GpuHandle(GpuHandle::Kind::Framebuffer);
    device.SetTarget(*this);

    const auto addTexture = [&](GpuHandle& handle, GLenum format, GLenum attachment, GLint filter) {
        handle = GpuHandle(GpuHandle::Kind::Texture);
        device.BindTexture(0, handle.Id());
        glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, handle.Id(), 0);
    };
    if (colour) {
        addTexture(_colour, GL_RGBA8, GL_COLOR_ATTACHMENT0, GL_LINEAR);
    } else {
        const GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    }
    if (depth == Depth::Texture) {
        addTexture(_depthTexture, GL_DEPTH_COMPONENT16, GL_DEPTH_ATTACHMENT, GL_NEAREST);
    } else if (depth == Depth::Buffer) {
        _depthBuffer = GpuHandle(GpuHandle::Kind::Renderbuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, _depthBuffer.Id());
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depthBuffer.Id());
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        throw NotSupportedError("the driver cannot draw to a texture of " + std::to_string(width) + " × " +
                                std::to_string(height));
    }
}

RenderTarget RenderTarget::WithSamples(int width, int height, int samples) {
    RenderTarget target;
    target._width = width;
    target._height = height;
    target._framebuffer = GpuHandle(GpuHandle::Kind::Framebuffer);
    GraphicsDevice::Require("a render target").SetTarget(target);
    const auto add = [&](GpuHandle& buffer, GLenum format, GLenum attachment) {
        buffer = GpuHandle(GpuHandle::Kind::Renderbuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer.Id());
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Id());
    };
    add(target._colourBuffer, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    add(target._depthBuffer, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    return target;
}

void RenderTarget::CopyTo(const RenderTarget& target) const {
    GraphicsDevice& device = GraphicsDevice::Require("copying a render target");
    device.SetTarget(target);
    device.ClearScissor();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, Framebuffer());
    glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.Framebuffer());
}

Picture RenderTarget::Read(int x, int y, int width, int height) const {
    if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > _width || y + height > _height) {
        throw OutOfRangeError("the rectangle to read is outside the render target");
    }
    GraphicsDevice& device = GraphicsDevice::Require("reading a render target");
    Picture picture(width, height);
    if (picture.IsEmpty()) return picture;
    device.SetTarget(*this);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}

}  // namespace Engine
