#pragma once

#include <utility>

namespace Engine {

/// Owns one OpenGL object. Can safely outlive the device.
class GpuHandle {
  public:
    enum class Kind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program, Query };

    GpuHandle() = default;
    explicit GpuHandle(Kind kind);
    GpuHandle(GpuHandle&& other) noexcept { *this = std::move(other); }
    GpuHandle& operator=(GpuHandle&& other) noexcept;
    ~GpuHandle() { Free(); }

    unsigned Id() const { return _id; }
    /// Whether it holds an object of this thread's current device.
    explicit operator bool() const;
    void Free();

  private:
    Kind _kind = Kind::Texture;
    unsigned _id = 0;
    unsigned _device = 0;
};

}  // namespace Engine
