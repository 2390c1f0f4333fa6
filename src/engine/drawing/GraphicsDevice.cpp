#include "engine/drawing/GraphicsDevice.h"

#include <SDL.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <utility>

#include "engine/runtime/Error.h"

namespace Engine {

namespace {

thread_local GraphicsDevice* current = nullptr;
std::atomic<int> deviceCount = 0;
std::atomic<unsigned> lastNumber = 0;

/// The device made by CurrentOrNew. It is not destroyed when the program exits, so that drawing still works
/// then.
std::unique_ptr<GraphicsDevice>& OwnDevice() {
    static auto& device = *new std::unique_ptr<GraphicsDevice>;
    return device;
}

std::function<void(const std::string&)>& ErrorHandler() {
    static auto& handler = *new std::function<void(const std::string&)>(
        [](const std::string& text) { std::fprintf(stderr, "%s\n", text.c_str()); });
    return handler;
}

void OnDriverMessage(GLenum, GLenum type, GLuint, GLenum, GLsizei length, const GLchar* text, const void*) {
    if (type == GL_DEBUG_TYPE_ERROR) {
        ErrorHandler()("OpenGL: " + std::string(text, length < 0 ? std::strlen(text) : length));
    }
}

/// Returns null if no configuration fits. If a window's kind is given, its pixel format is used if possible.
EGLConfig ChooseConfig(EGLDisplay display, const GraphicsDevice::Kind* window) {
    const EGLint attributes[] = {EGL_SURFACE_TYPE,
                                 window ? EGL_PBUFFER_BIT : 0,
                                 EGL_RENDERABLE_TYPE,
                                 EGL_OPENGL_ES3_BIT,
                                 EGL_DEPTH_SIZE,
                                 window ? window->depthBits : 0,
                                 EGL_STENCIL_SIZE,
                                 window ? window->stencilBits : 0,
                                 EGL_NONE};
    std::array<EGLConfig, 64> configs{};
    EGLint found = 0;
    eglChooseConfig(display, attributes, configs.data(), EGLint(configs.size()), &found);
    const auto has = [display](EGLConfig config, EGLint attribute, EGLint value) {
        EGLint actual = 0;
        return eglGetConfigAttrib(display, config, attribute, &actual) && actual == value;
    };
    for (EGLint i = 0; i < found && window; i++) {  // requested sizes would only be minimums
        const EGLConfig config = configs[size_t(i)];
        if (has(config, EGL_RED_SIZE, 8) && has(config, EGL_ALPHA_SIZE, window->alphaBits)) return config;
    }
    return configs[0];
}

}  // namespace

struct GraphicsDevice::Context {
    /// Opens a context without a window. If a window's kind is given, its pixel format is used if possible.
    void OpenOffscreen(const Kind* like);

    SDL_Window* window = nullptr;
    SDL_GLContext windowContext = nullptr;
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
    EGLSurface surface = EGL_NO_SURFACE;

    ~Context() {
        if (windowContext) SDL_GL_DeleteContext(windowContext);
        // Never terminate the display: its driver would be unloaded, and a leak checker could no longer
        // identify what the driver keeps on purpose.
        if (context != EGL_NO_CONTEXT) {
            eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
            eglDestroyContext(display, context);
            if (surface != EGL_NO_SURFACE) eglDestroySurface(display, surface);
        }
    }
};

void GraphicsDevice::EnsureNoCurrentDevice() {
    if (current && current == OwnDevice().get()) OwnDevice() = nullptr;
    if (current) throw InvalidOperationError("there is already a graphics device");
}

GraphicsDevice::GraphicsDevice(int width, int height) : _context(std::make_unique<Context>()) {
    EnsureNoCurrentDevice();
    _context->OpenOffscreen(nullptr);
    Prepare();
    _screen = RenderTarget(width, height);
}

GraphicsDevice::GraphicsDevice(const Kind& kind) : _context(std::make_unique<Context>()) {
    EnsureNoCurrentDevice();
    _context->OpenOffscreen(kind.isWindow ? &kind : nullptr);
    Prepare();
    SetSamples(kind.samples);
    if (kind.isWindow) {
        _screen._width = _screen._height = 1;
    } else {
        _screen = RenderTarget(1, 1);
    }
}

void GraphicsDevice::Context::OpenOffscreen(const Kind* like) {
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless")) {
        display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    }
    if (display == EGL_NO_DISPLAY) display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr)) {
        throw NotSupportedError("this machine has no graphics driver");
    }
    eglBindAPI(EGL_OPENGL_ES_API);
    const EGLConfig config = ChooseConfig(display, like);
    const EGLint contextAttributes[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
    context = eglCreateContext(display, config, EGL_NO_CONTEXT, contextAttributes);
    const EGLint size[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE};
    if (like && config) surface = eglCreatePbufferSurface(display, config, size);
    if (context == EGL_NO_CONTEXT || !eglMakeCurrent(display, surface, surface, context))
        throw NotSupportedError("the graphics driver has no OpenGL ES 3.0");
}

GraphicsDevice::GraphicsDevice(SDL_Window* window) : _context(std::make_unique<Context>()) {
    EnsureNoCurrentDevice();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    _context->window = window;
    _context->windowContext = SDL_GL_CreateContext(window);
    if (!_context->windowContext) {
        throw NotSupportedError(std::string("the window has no OpenGL ES 3.0: ") + SDL_GetError());
    }
    Prepare();
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    ResizeScreen(width, height);
    SetVerticalSync(true);
}

GraphicsDevice::Kind GraphicsDevice::GetKind() {
    Kind kind{.samples = _samples, .isWindow = _context->window != nullptr};
    if (!kind.isWindow) return kind;
    SetTarget(_screen);
    glGetIntegerv(GL_ALPHA_BITS, &kind.alphaBits);
    glGetIntegerv(GL_DEPTH_BITS, &kind.depthBits);
    glGetIntegerv(GL_STENCIL_BITS, &kind.stencilBits);
    return kind;
}

GraphicsDevice::~GraphicsDevice() {
    _screen = {};
    current = nullptr;
    deviceCount--;
}

void GraphicsDevice::Prepare() {
#ifdef __GLIBC__
    // A software renderer allocates and frees memory for each draw call. By default, the C library returns it
    // to the system each time, and getting it back takes ten times as long as the drawing. Blocks of 4 MB or
    // more, such as large textures, are still returned: they are rare, and keeping them would cost a match
    // 30 MB.
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
#endif
    current = this;
    deviceCount++;
    _number = ++lastNumber;
    _description = std::string(reinterpret_cast<const char*>(glGetString(GL_RENDERER))) + ", " +
                   reinterpret_cast<const char*>(glGetString(GL_VERSION));
    _isSoftware = _description.find("llvmpipe") != _description.npos ||
                  _description.find("softpipe") != _description.npos;
    SetSamples(_isSoftware ? 1 : 4);
    if (epoxy_has_gl_extension("GL_KHR_debug")) {
        glEnable(GL_DEBUG_OUTPUT_KHR);
        glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS_KHR);
        glDebugMessageCallbackKHR(OnDriverMessage, nullptr);
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    ForgetStates();
}

bool GraphicsDevice::Exists() {
    return deviceCount > 0;
}
GraphicsDevice* GraphicsDevice::Current() {
    return current;
}

GraphicsDevice& GraphicsDevice::Require(const char* what) {
    if (!current) throw InvalidOperationError(std::string(what) + " needs a graphics device");
    return *current;
}

GraphicsDevice& GraphicsDevice::CurrentOrNew() {
    if (!current) OwnDevice() = std::make_unique<GraphicsDevice>(1, 1);
    return *current;
}

void GraphicsDevice::SetErrorHandler(std::function<void(const std::string&)> handler) {
    ErrorHandler() = std::move(handler);
}

void GraphicsDevice::ResizeScreen(int width, int height) {
    if (width == _screen.Width() && height == _screen.Height()) return;
    if (_context->window) {
        _screen._width = width;
        _screen._height = height;
    } else {
        _screen = RenderTarget(width, height);
    }
}

void GraphicsDevice::Present() {
    if (std::exchange(_isKept, false)) return glFlush();  // submits what was prepared for later
    if (_framesToDraw > 0) _framesToDraw--;
    if (_context->window) {
        SDL_GL_SwapWindow(_context->window);
    } else {
        glFinish();
    }
}

bool GraphicsDevice::KeepFrame() {
    _isKept = _framesToDraw == 0;
    return _isKept;
}

void GraphicsDevice::SetVerticalSync(bool on) {
    if (_context->window) SDL_GL_SetSwapInterval(on ? 1 : 0);
}

void GraphicsDevice::SetSamples(int samples) {
    GLint most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    _samples = std::clamp(samples, 1, std::max(1, most));
}

// States

void GraphicsDevice::ForgetStates() {
    _textures.fill(-1);
    _activeUnit = -1;
    _program = _vertexArray = _framebuffer = -1;
    _blend = _depth = _cull = _colourWrite = -1;
    _scissor = true;
    ClearScissor();
}

void GraphicsDevice::ForgetDeleted(GpuHandle::Kind kind, unsigned id) {
    // Its id may be reused for the next object.
    const auto forget = [id](int64_t& bound) {
        if (bound == id) bound = -1;
    };
    switch (kind) {
        case GpuHandle::Kind::Texture:
            for (auto& texture : _textures) forget(texture);
            break;
        case GpuHandle::Kind::VertexArray:
            forget(_vertexArray);
            break;
        case GpuHandle::Kind::Framebuffer:
            forget(_framebuffer);
            break;
        case GpuHandle::Kind::Program:
            forget(_program);
            break;
        default:
            break;
    }
}

void GraphicsDevice::SetTarget(const RenderTarget& target) {
    if (_framebuffer != target.Framebuffer()) {
        _framebuffer = target.Framebuffer();
        glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer());
    }
    SetViewport(0, 0, target.Width(), target.Height());
}

void GraphicsDevice::SetViewport(int x, int y, int width, int height) {
    glViewport(x, y, width, height);
}

void GraphicsDevice::SetScissor(int x, int y, int width, int height) {
    if (!_scissor) glEnable(GL_SCISSOR_TEST);
    _scissor = true;
    glScissor(x, y, width, height);
}

void GraphicsDevice::ClearScissor() {
    if (_scissor) glDisable(GL_SCISSOR_TEST);
    _scissor = false;
}

void GraphicsDevice::SetBlend(BlendMode mode) {
    if (_blend == static_cast<int>(mode)) return;
    if (_blend <= 0) glEnable(GL_BLEND);
    _blend = static_cast<int>(mode);
    // The target's alpha stays a measure of how much is covered.
    switch (mode) {
        case BlendMode::None:
            glDisable(GL_BLEND);
            break;
        case BlendMode::Alpha:
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            break;
        case BlendMode::Premultiplied:
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            break;
        case BlendMode::Additive:
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
            break;
        case BlendMode::Multiply:
            glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
            break;
    }
}

void GraphicsDevice::SetDepth(DepthMode mode) {
    if (_depth == static_cast<int>(mode)) return;
    _depth = static_cast<int>(mode);
    if (mode == DepthMode::Off) {
        glDisable(GL_DEPTH_TEST);
    } else {
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(GL_LEQUAL);
    }
    glDepthMask(mode == DepthMode::TestAndWrite);
}

void GraphicsDevice::SetCull(CullMode mode) {
    if (_cull == static_cast<int>(mode)) return;
    _cull = static_cast<int>(mode);
    if (mode == CullMode::None) {
        glDisable(GL_CULL_FACE);
    } else {
        glEnable(GL_CULL_FACE);
        glFrontFace(GL_CW);  // triangles that face the viewer are clockwise in our left-handed space
        glCullFace(mode == CullMode::Back ? GL_BACK : GL_FRONT);
    }
}

void GraphicsDevice::SetColourWrite(bool on) {
    if (_colourWrite == on) return;
    _colourWrite = on;
    glColorMask(on, on, on, on);
}

void GraphicsDevice::Use(const GpuProgram& program) {
    if (_program == program.Id()) return;
    _program = program.Id();
    glUseProgram(program.Id());
}

void GraphicsDevice::BindVertexArray(unsigned id) {
    if (_vertexArray == id) return;
    _vertexArray = id;
    glBindVertexArray(id);
}

void GraphicsDevice::BindTexture(int unit, unsigned id) {
    if (_textures.at(unit) == id && _activeUnit == unit) return;
    if (_activeUnit != unit) {
        _activeUnit = unit;
        glActiveTexture(GL_TEXTURE0 + unit);
    }
    _textures[unit] = id;
    glBindTexture(GL_TEXTURE_2D, id);
}

void GraphicsDevice::BindTexture3D(int unit, unsigned id) {
    _activeUnit = unit;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_3D, id);
}

void GraphicsDevice::ClearColour(float r, float g, float b, float a) {
    SetColourWrite(true);
    glClearColor(r, g, b, a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void GraphicsDevice::ClearDepth() {
    SetDepth(DepthMode::TestAndWrite);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void GraphicsDevice::CopyDepth(const RenderTarget& from, const RenderTarget& to, int x, int y, int width,
                               int height) {
    SetTarget(to);
    ClearScissor();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.Framebuffer());
    glBlitFramebuffer(x, y, x + width, y + height, x, y, x + width, y + height, GL_DEPTH_BUFFER_BIT,
                      GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, to.Framebuffer());
}

}  // namespace Engine
