#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/GpuProgram.h"
#include "engine/drawing/RenderTarget.h"

struct SDL_Window;

namespace Engine {

enum class BlendMode {
    None,           // replaces the target
    Alpha,          // colour × alpha over the target
    Premultiplied,  // the same for colours already multiplied by their alpha
    Additive,       // adds colour × alpha, for light
    Multiply,       // darkens, for marks on surfaces
};
enum class DepthMode {
    Off,
    Test,  // hidden by closer surfaces, hides nothing
    TestAndWrite,
};
enum class CullMode { None, Back, Front };

/// The connection to OpenGL ES 3, on a window or, without a display, on an image in memory. Each thread has
/// at most one, which Current() returns. Only the game's main thread draws what is shown.
///
/// Only this class may change the states below: it remembers most of them and skips calls that would change
/// nothing.
class GraphicsDevice {
  public:
    /// Draws to an image of that size, without a display.
    GraphicsDevice(int width, int height);
    /// Draws to a window that was created with SDL_WINDOW_OPENGL.
    explicit GraphicsDevice(SDL_Window* window);
    /// The properties of a device that make a difference when its driver compiles programs.
    struct Kind {
        int samples = 1;
        bool isWindow = false;
        int alphaBits = 0, depthBits = 0, stencilBits = 0;  // of a window
    };
    Kind GetKind();
    /// Makes a device for the calling worker thread. What it draws is not shown, but whatever the driver
    /// compiles and caches for it can be used by a device of that kind.
    explicit GraphicsDevice(const Kind& kind);
    ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;

    /// Returns this thread's device, or null. Without one nothing can be drawn, but everything else works.
    static GraphicsDevice* Current();
    /// Whether any thread has a device.
    static bool Exists();
    /// Returns this thread's device. Throws InvalidOperationError, naming what needs it, if there is none.
    static GraphicsDevice& Require(const char* what);
    /// Returns this thread's device. If there is none, creates one that draws without a display and stays
    /// until another one is created, so that a game without a window can take screenshots.
    static GraphicsDevice& CurrentOrNew();
    /// A number that no other device has or had.
    unsigned Number() const { return _number; }
    /// Sets the handler for errors that the driver reports. By default, they are written to standard error.
    static void SetErrorHandler(std::function<void(const std::string&)> handler);

    // The frame

    /// The window, or the image in memory that replaces it.
    const RenderTarget& Screen() const { return _screen; }
    /// Adapts to a new window size. Without a window, sets the size.
    void ResizeScreen(int width, int height);
    /// Shows the finished frame.
    void Present();
    /// Call this instead of drawing a frame that looks like the last one: Present then leaves that one on the
    /// screen. Returns false if it may no longer be there, and this frame has to be drawn.
    bool KeepFrame();
    /// Call this when the window may have lost its content, or when the next frame will be read. Several
    /// frames are then drawn: some drivers apply a new window size one frame late, and show the first frame
    /// stretched.
    void ForceRedraw() { _framesToDraw = 3; }
    /// Sets whether Present waits for the display to refresh.
    void SetVerticalSync(bool on);

    // States

    void SetTarget(const RenderTarget& target);
    void SetViewport(int x, int y, int width, int height);
    /// Limits drawing and clearing to a rectangle of the target. ClearScissor removes the limit.
    void SetScissor(int x, int y, int width, int height);
    void ClearScissor();
    void SetBlend(BlendMode mode);
    void SetDepth(DepthMode mode);
    void SetCull(CullMode mode);
    void SetColourWrite(bool on);
    void Use(const GpuProgram& program);
    void BindVertexArray(unsigned id);
    void BindTexture(int unit, unsigned id);
    void BindTexture3D(int unit, unsigned id);
    void ClearColour(float r, float g, float b, float a);
    void ClearDepth();

    /// Copies between targets of the same size that both have a depth texture.
    void CopyDepth(const RenderTarget& from, const RenderTarget& to, int x, int y, int width, int height);

    /// The name of the renderer and its version of OpenGL, for logs and bug reports.
    const std::string& Description() const { return _description; }
    /// Samples per pixel for scenes; 1 means no anti-aliasing, which is the default of software renderers.
    int Samples() const { return _samples; }
    void SetSamples(int samples);
    /// Whether the CPU does the drawing. Details that are hardly visible are then left out.
    bool IsSoftware() const { return _isSoftware; }

  private:
    static void EnsureNoCurrentDevice();
    void Prepare();
    void ForgetStates();
    void ForgetDeleted(GpuHandle::Kind kind, unsigned id);
    friend class GpuHandle;

    struct Context;
    std::unique_ptr<Context> _context;
    std::string _description;
    bool _isSoftware = false;
    int _samples = 1;
    RenderTarget _screen;
    int _framesToDraw = 1;  // until one may stay on the screen
    bool _isKept = false;   // whether the last frame stays, in place of this one
    unsigned _number;

    static constexpr int TextureUnits = 8;
    std::array<int64_t, TextureUnits> _textures;
    int _activeUnit;
    int64_t _program, _vertexArray, _framebuffer;
    int _blend, _depth, _cull, _colourWrite;
    bool _scissor;
};

}  // namespace Engine
