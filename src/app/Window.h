#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/GraphicsDevice.h"

namespace App {

/// The game's window: shows its pictures and tells it what the player does.
class Window {
  public:
    /// 0 × 0 takes a good part of the display.
    Window(int width, int height);
    ~Window();

    /// Hands on what happened since the last call, and follows what the game asks of the screen.
    void Update();
    /// Shows the finished frame.
    void Present();

    /// Those that the player has told his system, the favourite one first, as codes of ISO 639.
    static std::vector<std::string> Languages();
    /// Why there is no game: shows a window of its own until the player closes it.
    static void TellOfFailure(const std::string& why);

  private:
    struct Events;

    void AdoptSize();
    void FollowDevice();
    void FollowInput();
    void StartTyping();
    /// Types what is composed at once: the input method may do it too late, or forget it.
    void TypeComposed();

    std::unique_ptr<Events> _events;
    SDL_Window* _window = nullptr;
    int _pointerX = 0, _pointerY = 0;  // where it was when the mouse began to look around
    bool _isTyping = false;            // the system has been asked for what the player types
    std::string _typed;                // by TypeComposed; the input method may still do it, too
    std::unique_ptr<Engine::GraphicsDevice> _device;
};

}  // namespace App
