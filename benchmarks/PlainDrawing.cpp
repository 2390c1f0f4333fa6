#include "PlainDrawing.h"

#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include <array>
#include <cmath>
#include <stdexcept>
#include <tuple>
#include <vector>

namespace {

constexpr int Width = 1280, Height = 720;
/// Sheets side by side fill the picture. Each consists of `Squares` by `Squares` squares.
constexpr int Columns = 10, Rows = 5, Squares = 24;

constexpr const char* VertexShader = R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
uniform vec4 place;  // left, bottom, width and height
uniform mat4 view, sunView;
out vec2 pixelUv;
out vec3 pixelShadow, pixelLight, pixelSun;
void main() {
    vec4 world = vec4(position.xy * place.zw + place.xy, position.z, 1.0);
    vec3 n = normalize(normal);
    gl_Position = view * world;
    pixelUv = world.xy;
    pixelShadow = (sunView * world).xyz;
    pixelLight = mix(vec3(0.2), vec3(0.4), n.y * 0.5 + 0.5) * exp2(-0.001 * gl_Position.w);
    pixelSun = vec3(max(dot(n, vec3(0.0, 0.6, -0.8)), 0.0));
})";

constexpr const char* FragmentShader = R"(#version 300 es
precision highp float;
precision mediump sampler2DShadow;
uniform sampler2D picture;
uniform sampler2DShadow shadows;
in vec2 pixelUv;
in vec3 pixelShadow, pixelLight, pixelSun;
out vec4 result;
void main() {
    vec3 colour = texture(picture, pixelUv, -0.7).rgb;
    float lit = texture(shadows, pixelShadow + vec3(0.001, 0.0005, 0.0)) +
                texture(shadows, pixelShadow - vec3(0.001, 0.0005, 0.0));
    result = vec4(sqrt(colour * colour * (pixelLight + pixelSun * lit * 0.5)), 1.0);
})";

void Check(bool isGood, const char* what) {
    if (!isGood) throw std::runtime_error(std::string("plain drawing: ") + what);
}

/// A separate context, because the engine caches the state of its own.
class Context {
  public:
    Context() {
        const EGLint attributes[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        _context = eglCreateContext(_display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, attributes);
        Check(eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, _context), "cannot create a context");
    }
    ~Context() {
        eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, _before);
        eglDestroyContext(_display, _context);
    }
    Context(const Context&) = delete;

  private:
    const EGLDisplay _display = eglGetCurrentDisplay();
    const EGLContext _before = eglGetCurrentContext();
    EGLContext _context = EGL_NO_CONTEXT;
};

// Everything that is created here is freed with the context.

GLuint MakeProgram() {
    const GLuint program = glCreateProgram();
    for (const auto& [stage, text] :
         {std::pair(GL_VERTEX_SHADER, VertexShader), std::pair(GL_FRAGMENT_SHADER, FragmentShader)}) {
        const GLuint shader = glCreateShader(GLenum(stage));
        glShaderSource(shader, 1, &text, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    GLint isGood = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isGood);
    Check(isGood, "the shaders do not link");
    return program;
}

void MakePicture() {
    constexpr int side = 256;
    std::vector<std::uint8_t> pixels(side * side * 4);
    for (size_t i = 0; i < pixels.size(); i++) pixels[i] = std::uint8_t(150 + i * i % 60);
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, side, side, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
}

void MakeShadows() {
    constexpr int side = 1024;
    const std::vector<std::uint32_t> depths(side * side, ~0u);
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, side, side, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                 depths.data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
}

void MakeTarget() {
    GLuint framebuffer = 0, buffers[2];
    glGenFramebuffers(1, &framebuffer);
    glGenRenderbuffers(2, buffers);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    for (const auto& [buffer, format, place] :
         {std::tuple(buffers[0], GL_RGBA8, GL_COLOR_ATTACHMENT0),
          std::tuple(buffers[1], GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT)}) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorage(GL_RENDERBUFFER, GLenum(format), Width, Height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GLenum(place), GL_RENDERBUFFER, buffer);
    }
    glViewport(0, 0, Width, Height);
}

/// A wavy sheet, one metre wide and high.
GLsizei MakeSheet() {
    std::vector<std::array<float, 6>> corners;
    std::vector<std::uint16_t> triangles;
    for (int y = 0; y <= Squares; y++) {
        for (int x = 0; x <= Squares; x++) {
            const float u = float(x) / Squares, v = float(y) / Squares, slope = std::cos(u * 6);
            corners.push_back({u, v, std::sin(u * 6) / 6, slope, 0, -1});
        }
    }
    for (int y = 0; y < Squares; y++) {
        for (int x = 0; x < Squares; x++) {
            const int at = y * (Squares + 1) + x;
            for (const int corner : {0, Squares + 1, Squares + 2, 0, Squares + 2, 1})
                triangles.push_back(std::uint16_t(at + corner));
        }
    }
    GLuint buffers[2];
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof corners[0]), corners.data(),
                 GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(triangles.size() * 2), triangles.data(), GL_STATIC_DRAW);
    for (const GLuint place : {0u, 1u}) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, 3, GL_FLOAT, GL_FALSE, sizeof corners[0],
                              reinterpret_cast<const void*>(uintptr_t(place * 12)));
    }
    return GLsizei(triangles.size());
}

}  // namespace

double MeasurePlainDrawing() {
    const Context context;
    const GLuint program = MakeProgram();
    MakePicture();
    MakeShadows();
    MakeTarget();
    const GLsizei corners = MakeSheet();

    glUseProgram(program);
    const auto uniform = [program](const char* name) { return glGetUniformLocation(program, name); };
    glUniform1i(uniform("shadows"), 1);
    // From five metres away.
    constexpr float width = 10, height = width * Height / Width;
    constexpr std::array<float, 16> view{1, 0, 0, 0, 0, width / height, 0, 0, 0, 0, 1, 1, 0, 0, 4.8f, 5};
    constexpr std::array<float, 16> sunView{0.05f, 0, 0,     0, 0,    0.05f, 0,    0,
                                            0,     0, 0.05f, 0, 0.5f, 0.5f,  0.5f, 1};
    glUniformMatrix4fv(uniform("view"), 1, GL_FALSE, view.data());
    glUniformMatrix4fv(uniform("sunView"), 1, GL_FALSE, sunView.data());
    const GLint place = uniform("place");
    glEnable(GL_DEPTH_TEST);
    const auto draw = [&] {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        for (int i = 0; i < Columns * Rows; i++) {
            const float left = float(i % Columns) / Columns - 0.5f, bottom = float(i / Columns) / Rows - 0.5f;
            glUniform4f(place, left * width, bottom * height, width / Columns, height / Rows);
            glDrawElements(GL_TRIANGLES, corners, GL_UNSIGNED_SHORT, nullptr);
        }
        glFinish();
    };
    draw();
    const double time = Milliseconds(draw);
    Check(glGetError() == GL_NO_ERROR, "the driver reports an error");
    return time;
}
