#pragma once

#include <string>
#include <vector>

#include "engine/drawing/GpuHandle.h"

namespace Engine {

/// A vertex shader and a fragment shader. Write both without a version line.
class GpuProgram {
  public:
    GpuProgram() = default;
    /// `defines` are passed to the shaders as #define lines: "NAME" or "NAME value".
    GpuProgram(const char* vertexShader, const char* fragmentShader,
               const std::vector<std::string>& defines = {});

    unsigned Id() const { return _handle.Id(); }
    explicit operator bool() const { return static_cast<bool>(_handle); }
    /// Returns -1 for a name that the shaders don't use. Setting that uniform is harmless.
    int Uniform(const char* name) const;

  private:
    GpuHandle _handle;
};

}  // namespace Engine
