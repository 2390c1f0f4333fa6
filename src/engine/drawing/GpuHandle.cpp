#include "engine/drawing/GpuHandle.h"

#include <epoxy/gl.h>

#include <utility>

#include "engine/drawing/GraphicsDevice.h"

namespace Engine {

GpuHandle::GpuHandle(Kind kind) : _kind(kind) {
    _device = GraphicsDevice::Require("a GPU object").Number();
    switch (kind) {
        case Kind::Texture:
            glGenTextures(1, &_id);
            break;
        case Kind::Buffer:
            glGenBuffers(1, &_id);
            break;
        case Kind::VertexArray:
            glGenVertexArrays(1, &_id);
            break;
        case Kind::Framebuffer:
            glGenFramebuffers(1, &_id);
            break;
        case Kind::Renderbuffer:
            glGenRenderbuffers(1, &_id);
            break;
        case Kind::Program:
            _id = glCreateProgram();
            break;
        case Kind::Query:
            glGenQueries(1, &_id);
            break;
    }
}

GpuHandle& GpuHandle::operator=(GpuHandle&& other) noexcept {
    if (this == &other) return *this;
    Free();
    _kind = other._kind;
    _id = std::exchange(other._id, 0);
    _device = other._device;
    return *this;
}

GpuHandle::operator bool() const {
    const GraphicsDevice* device = GraphicsDevice::Current();
    return _id != 0 && device && _device == device->Number();
}

void GpuHandle::Free() {
    if (*this) {
        GraphicsDevice::Current()->ForgetDeleted(_kind, _id);
        switch (_kind) {
            case Kind::Texture:
                glDeleteTextures(1, &_id);
                break;
            case Kind::Buffer:
                glDeleteBuffers(1, &_id);
                break;
            case Kind::VertexArray:
                glDeleteVertexArrays(1, &_id);
                break;
            case Kind::Framebuffer:
                glDeleteFramebuffers(1, &_id);
                break;
            case Kind::Renderbuffer:
                glDeleteRenderbuffers(1, &_id);
                break;
            case Kind::Program:
                glDeleteProgram(_id);
                break;
            case Kind::Query:
                glDeleteQueries(1, &_id);
                break;
        }
    }
    _id = 0;
}

}  // namespace Engine
