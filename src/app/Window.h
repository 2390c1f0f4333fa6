#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/GraphicsDevice.h"

namespace App {

/// The game's window: shows its frames and passes on the player's input.
class Window {
  public:
    /// 0 × 0 stands for a large part of the display.
    Window(int width, int height);
    ~Window();

    /// Passes on what has happened since the last call, and applies what the game has requested of the
    /// screen.
    void Update();
    /// Shows the finished frame.
    void Present();

    /// Returns the languages that are set in the player's system, the preferred one first, as ISO 639 codes.
    static std::vector<std::string> Languages();
    /// Shows why the game cannot run, in a window of its own, until the player closes it.
    static void ReportFailure(const std::string& why);

  private:
    struct Events;

    void AdoptSize();
    void ApplyScreenSettings();
    void ApplyInputModes();
    void StartTyping();
    /// Types the composed text immediately: the input method may do it too late, or not at all.
    void TypeComposed();

    std::unique_ptr<Events> _events;
    SDL_Window* _window = nullptr;
    int _pointerX = 0, _pointerY = 0;  // where it was when the mouse was captured
    bool _isTyping = false;            // the system's text input has been requested
    std::string _typed;                // by TypeComposed; the input method may still send it again
    std::unique_ptr<Engine::GraphicsDevice> _device;
};

}  // namespace App
