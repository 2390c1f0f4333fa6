#include "engine/drawing/GpuProgram.h"

#include <epoxy/gl.h>

#include <cstring>

#include "engine/runtime/Error.h"

namespace Engine {

GpuProgram::GpuProgram(const char* vertexShader, const char* fragmentShader,
                       const std::vector<std::string>& defines)
    : _handle(GpuHandle::Kind::Program) {
    constexpr const char* precision =
        "precision highp float;\nprecision highp int;\nprecision mediump sampler2DShadow;\n";

    const auto compile = [&](GLenum stage, const char* text) {
        // Only define the names that the shader uses, so that the driver recognises shaders that several
        // programs share.
        std::string head = "#version 300 es\n";
        for (const auto& define : defines) {
            if (std::strstr(text, define.substr(0, define.find(' ')).c_str()))
                head += "#define " + define + "\n";
        }
        head += precision;
        const GLuint shader = glCreateShader(stage);
        const char* parts[] = {head.c_str(), "#line 1\n", text};
        glShaderSource(shader, 3, parts, nullptr);
        glCompileShader(shader);
        GLint good = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
        if (!good) {
            char log[2048] = "";
            glGetShaderInfoLog(shader, sizeof log, nullptr, log);
            glDeleteShader(shader);
            throw InvalidOperationError(std::string("a shader does not compile: ") + log);
        }
        glAttachShader(_handle.Id(), shader);
        glDeleteShader(shader);  // deleted together with the program
    };
    compile(GL_VERTEX_SHADER, vertexShader);
    compile(GL_FRAGMENT_SHADER, fragmentShader);
    glLinkProgram(_handle.Id());
    GLint good = 0;
    glGetProgramiv(_handle.Id(), GL_LINK_STATUS, &good);
    if (!good) {
        char log[2048] = "";
        glGetProgramInfoLog(_handle.Id(), sizeof log, nullptr, log);
        throw InvalidOperationError(std::string("a shader program does not link: ") + log);
    }
}

int GpuProgram::Uniform(const char* name) const {
    return glGetUniformLocation(_handle.Id(), name);
}

}  // namespace Engine
