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
    None,           // replaces what is there
    Alpha,          // colour × alpha over what is there
    Premultiplied,  // the same for colours that carry their alpha already
    Additive,       // colour × alpha added, for light
    Multiply,       // darkens, for marks on surfaces
};
enum class DepthMode {
    Off,
    Test,  // hidden by what is nearer, hides nothing
    TestAndWrite,
};
enum class CullMode { None, Back, Front };

/// The connection to OpenGL ES 3: on a window, or without any display on a picture in memory.
/// One for each thread; everything that draws asks Current(). The game draws on its main thread only.
///
/// Nothing but this class sets the states below, so that setting one twice costs nothing.
class GraphicsDevice {
  public:
    /// Draws to a picture of that size, without a display.
    GraphicsDevice(int width, int height);
    /// Draws to a window that was made with SDL_WINDOW_OPENGL.
    explicit GraphicsDevice(SDL_Window* window);
    /// What a driver tells apart when it makes programs.
    struct Kind {
        int samples = 1;
        bool isWindow = false;
        int alphaBits = 0, depthBits = 0, stencilBits = 0;  // of a window
    };
    Kind GetKind();
    /// For another thread: nobody sees what it draws, but what the driver makes and keeps for it serves a
    /// device of that kind, too.
    explicit GraphicsDevice(const Kind& kind);
    ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;

    /// This thread's device, or null: then nothing can be drawn, and all else still works.
    static GraphicsDevice* Current();
    /// Whether there is one, on whatever thread.
    static bool Exists();
    /// The same; InvalidOperationError, which names what needs it, when there is none.
    static GraphicsDevice& Require(const char* what);
    /// The same; where there is none, one is made that draws without a display and stays until another one is
    /// made. So a game that nobody watches can take pictures, too.
    static GraphicsDevice& CurrentOrNew();
    /// Tells this device from all others that there were.
    unsigned Number() const { return _number; }
    /// Whom to tell what the driver calls an error. By default it goes to the error output.
    static void SetErrorHandler(std::function<void(const std::string&)> handler);

    // The frame

    /// The window, or the picture that stands for it.
    const RenderTarget& Screen() const { return _screen; }
    /// Follows a change of the window's size; without a window, sets the size.
    void ResizeScreen(int width, int height);
    /// Shows the finished frame.
    void Present();
    /// In place of drawing a frame that looks like the last one: Present leaves that one on the screen. False
    /// when it may not be there any more; then this one has to be drawn.
    bool KeepFrame();
    /// The window may have lost what it shows, or somebody wants to read the next frame. A few are drawn:
    /// some drivers take over a window's new size only with the next one, and would show this one stretched.
    void ForgetFrame() { _framesToDraw = 3; }
    /// Waits for each refresh of the display, or does not.
    void SetVerticalSync(bool on);

    // States

    void SetTarget(const RenderTarget& target);
    void SetViewport(int x, int y, int width, int height);
    /// Limits drawing and clearing to a rectangle of the target; the second form ends that.
    void SetScissor(int x, int y, int width, int height);
    void ClearScissor();
    void SetBlend(BlendMode mode);
    void SetDepth(DepthMode mode);
    void SetCull(CullMode mode);
    void SetColourWrite(bool on);
    void Use(const GpuProgram& program);
    void BindVertexArray(unsigned id);
    void BindTexture(int unit, unsigned id);
    /// The same for a texture with three dimensions.
    void BindCube(int unit, unsigned id);
    void ClearColour(float r, float g, float b, float a);
    void ClearDepth();

    /// Between targets of the same size with a depth texture each.
    void CopyDepth(const RenderTarget& from, const RenderTarget& to, int x, int y, int width, int height);

    /// Names the renderer, for logs and bug reports.
    const std::string& Description() const { return _description; }
    /// Samples that scenes get for each pixel: 1 leaves edges as they are. A software driver starts with 1.
    int Samples() const { return _samples; }
    void SetSamples(int samples);
    /// The processor draws; what hardly shows is left out then.
    bool IsSoftware() const { return _isSoftware; }

  private:
    static void MakeRoom();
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
    bool _isKept = false;   // the last frame, in place of this one
    unsigned _number;

    static constexpr int TextureUnits = 8;
    std::array<int64_t, TextureUnits> _textures;
    int _activeUnit;
    int64_t _program, _vertexArray, _framebuffer;
    int _blend, _depth, _cull, _colourWrite;
    bool _scissor;
};

}  // namespace Engine
