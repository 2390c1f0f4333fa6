#include "app/Window.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <utility>

#include "engine/audio/AudioSystem.h"
#include "engine/canvas/TextInput.h"
#include "engine/input/Input.h"
#include "engine/runtime/Error.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/World.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"

namespace App {
namespace {

using namespace Engine;

[[noreturn]] void Fail(const char* what) {
    throw NotSupportedError(std::string(what) + ": " + SDL_GetError());
}

Key KeyOf(SDL_Scancode code) {
    static const std::map<SDL_Scancode, Key>& others = *new std::map<SDL_Scancode, Key>{
        {SDL_SCANCODE_0, Key::Digit0},
        {SDL_SCANCODE_SPACE, Key::Space},
        {SDL_SCANCODE_ESCAPE, Key::Escape},
        {SDL_SCANCODE_AC_BACK, Key::Escape},
        {SDL_SCANCODE_RETURN, Key::Enter},
        {SDL_SCANCODE_KP_ENTER, Key::Enter},
        {SDL_SCANCODE_TAB, Key::Tab},
        {SDL_SCANCODE_BACKSPACE, Key::Backspace},
        {SDL_SCANCODE_DELETE, Key::Delete},
        {SDL_SCANCODE_LEFT, Key::Left},
        {SDL_SCANCODE_RIGHT, Key::Right},
        {SDL_SCANCODE_UP, Key::Up},
        {SDL_SCANCODE_DOWN, Key::Down},
        {SDL_SCANCODE_HOME, Key::Home},
        {SDL_SCANCODE_END, Key::End},
        {SDL_SCANCODE_LSHIFT, Key::LeftShift},
        {SDL_SCANCODE_RSHIFT, Key::RightShift},
        {SDL_SCANCODE_LCTRL, Key::LeftControl},
        {SDL_SCANCODE_RCTRL, Key::RightControl},
        {SDL_SCANCODE_LALT, Key::LeftAlt},
        {SDL_SCANCODE_RALT, Key::RightAlt},
    };
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return Key(int(Key::A) + code - SDL_SCANCODE_A);
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9)
        return Key(int(Key::Digit1) + code - SDL_SCANCODE_1);
    const auto found = others.find(code);
    return found == others.end() ? Key::None : found->second;
}

/// Tells the game what is printed on the keys. Keyboards for other alphabets also have Latin letters, at the
/// usual places.
void SetKeyLabels() {
    const bool isLatin = SDL_GetKeyFromScancode(SDL_SCANCODE_A) < 128;
    for (int code = SDL_SCANCODE_A; code <= SDL_SCANCODE_Z; code++) {
        const auto key = SDL_Scancode(code);
        Input::SetKeyLabel(KeyOf(key), isLatin ? SDL_GetKeyName(SDL_GetKeyFromScancode(key)) : "");
    }
}

void FeedKey(const SDL_KeyboardEvent& event) {
    const Key key = KeyOf(event.keysym.scancode);
    if (key == Key::None) return;
    if (key == Key::V && event.type == SDL_KEYDOWN && event.keysym.mod & KMOD_CTRL && Input::HasTextFocus()) {
        // On Wayland, SDL gives the other program 14 ms to answer, so a busy one has to be asked again.
        for (int i = 0; i < 10; i++) {
            const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), &SDL_free);
            if (copied && *copied) return Input::FeedText(copied.get());
        }
        return;
    }
    Input::Feed(key, event.type == SDL_KEYDOWN, event.keysym.mod & KMOD_SHIFT, event.keysym.mod & KMOD_CTRL);
}

/// Whether an input method has finished this text and queued it behind the key that finished it. If the game
/// typed the text only after handling that key, the last syllable of a Korean word would follow the space
/// after it, and would be missing from a message that is sent with Enter.
bool IsTypedNext(const std::string& text) {
    std::array<SDL_Event, 16> next;
    const int count =
        SDL_PeepEvents(next.data(), int(next.size()), SDL_PEEKEVENT, SDL_TEXTINPUT, SDL_TEXTINPUT);
    return std::any_of(next.begin(), next.begin() + std::max(count, 0),
                       [&](const SDL_Event& event) { return text == event.text.text; });
}

void FeedMouseButton(const SDL_MouseButtonEvent& event) {
    if (event.which == SDL_TOUCH_MOUSEID) return;
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    if (event.button == SDL_BUTTON_LEFT) Input::Feed(MouseButton::Left, isDown);
    if (event.button == SDL_BUTTON_RIGHT) Input::Feed(MouseButton::Right, isDown);
    if (event.button == SDL_BUTTON_MIDDLE) Input::Feed(MouseButton::Middle, isDown);
}

/// Whether another program has the mouse, for example while the player moves this window by its title bar. If
/// the mouse is captured then, SDL blocks for up to 5 s on X11 and never captures it again afterwards.
bool IsMouseElsewhere() {
    return SDL_GetGlobalMouseState(nullptr, nullptr) & ~SDL_GetMouseState(nullptr, nullptr);
}

/// The system's coordinates start at the top left, in units that may be several pixels each.
void FeedMouseMotion(const SDL_MouseMotionEvent& event, SDL_Window* window) {
    const Screen& screen = Device::Current().screen;
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const Vector2 scale(float(screen.width) / float(width), -float(screen.height) / float(height));
    const Vector2 position = Vector2::Scale({float(event.x), float(event.y - height)}, scale);
    // The movement is not scaled, so that the view turns equally far on every screen. While the mouse is
    // captured, the pointer stays where it was.
    Input::FeedMouse(SDL_GetRelativeMouseMode() ? Input::MousePosition() : position,
                     {float(event.xrel), -float(event.yrel)});
}

}  // namespace

struct Window::Events {
    struct Finger {
        int id;  // the game's number; the system's are large
        Vector2 position;
    };
    std::map<SDL_FingerID, Finger> fingers;  // on the screen

    void FeedTouch(const SDL_TouchFingerEvent& event) {
        const Screen& screen = Device::Current().screen;
        const Vector2 position(event.x * float(screen.width), (1 - event.y) * float(screen.height));
        const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                                 : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                              : TouchPhase::Moved;
        if (phase == TouchPhase::Began) fingers.try_emplace(event.fingerId, Input::NewFingerId(), position);
        const auto finger = fingers.find(event.fingerId);
        if (finger == fingers.end()) return;
        finger->second.position = position;
        Input::FeedTouch(finger->second.id, phase, position);
        if (phase == TouchPhase::Ended) fingers.erase(finger);
    }

    void CancelTouches() {
        for (const auto& [number, finger] : std::exchange(fingers, {})) {
            Input::FeedTouch(finger.id, TouchPhase::Cancelled, finger.position);
        }
    }

    /// Releases the fingers and mouse buttons when the player turns to something else, such as a call: the
    /// system may not report it when they are released over another window. SDL itself releases the keys.
    void ReleasePointers() {
        CancelTouches();
        for (const auto button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) {
            Input::Feed(button, false);
        }
    }
};

Window::Window(int width, int height) : _events(std::make_unique<Events>()) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    // Otherwise SDL shortens composed text to ten Japanese characters.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    // All of the game's screens are laid out for landscape.
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    // Wayland comes first because GNOME loses the mouse in an X11 window on a scaled screen. The drivers that
    // are left out show nothing.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "wayland,x11,KMSDRM");
    if (SDL_Init(SDL_INIT_VIDEO) != 0) Fail("no display found (use --headless to run without one)");

    Screen& screen = Device::Current().screen;
    SDL_DisplayMode mode{};
    if (SDL_GetDesktopDisplayMode(0, &mode) == 0) {
        screen.nativeWidth = mode.w;
        screen.nativeHeight = mode.h;
    }
    if (width == 0) {
        height = std::min(screen.nativeHeight * 3 / 4, screen.nativeWidth * 27 / 64);
        width = height * 16 / 9;
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    _window = SDL_CreateWindow("Tarnwick", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!_window) Fail("cannot open a window");
    _device = std::make_unique<GraphicsDevice>(_window);
    AdoptSize();
    SDL_StopTextInput();
    SDL_Event hasKeys{SDL_KEYMAPCHANGED};  // SDL only reports later changes
    SDL_PushEvent(&hasKeys);
}

void Window::ReportFailure(const std::string& why) {
    // Otherwise, whatever draws the message mistakes Wayland's displays for X11 displays and may crash.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Tarnwick cannot run", why.c_str(), nullptr);
}

std::vector<std::string> Window::Languages() {
    std::vector<std::string> languages;
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), &SDL_free);
    for (const SDL_Locale* locale = locales.get(); locale && locale->language; locale++) {
        languages.emplace_back(locale->language);
    }
    return languages;
}

Window::~Window() {
    _device.reset();
    if (_window) SDL_DestroyWindow(_window);
    // Audio keeps running: a worker thread may still be closing the microphone of a player who has just
    // spoken.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Update() {
    ApplyScreenSettings();
    ApplyInputModes();
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        _device->ForceRedraw();  // after this event, the window may have lost its content
        switch (event.type) {
            case SDL_QUIT:
                Application::Quit();
                break;
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                if (IsTypedNext(TextInput::Composed())) TypeComposed();
                FeedKey(event.key);
                break;
            case SDL_KEYMAPCHANGED:
                SetKeyLabels();
                break;
            case SDL_TEXTINPUT:
                if (_typed != event.text.text) {
                    Input::FeedText(event.text.text);
                } else {
                    _typed.clear();
                }
                break;
            case SDL_TEXTEDITING:
                if (*event.edit.text) _typed.clear();
                TextInput::Compose(event.edit.text);
                break;
            case SDL_TEXTEDITING_EXT:  // the same for long texts
                TextInput::Compose(event.editExt.text);
                SDL_free(event.editExt.text);
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                FeedMouseButton(event.button);
                break;
            case SDL_MOUSEMOTION:
                // While another window has the focus, the mouse does not turn the view.
                if (!Input::IsMouseCaptured() || SDL_GetKeyboardFocus())
                    FeedMouseMotion(event.motion, _window);
                break;
            case SDL_MOUSEWHEEL:
                Input::FeedWheel(event.wheel.preciseY);
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERUP:
            case SDL_FINGERMOTION:
                _events->FeedTouch(event.tfinger);
                break;
            case SDL_APP_DIDENTERBACKGROUND:
                _events->ReleasePointers();
                World::Current().SetPaused(true);
                break;
            case SDL_APP_WILLENTERFOREGROUND:
                World::Current().SetPaused(false);
                break;
            case SDL_AUDIODEVICEREMOVED:
                AudioSystem::Current().ReplaceDevice(event.adevice.which);
                break;
            case SDL_AUDIODEVICEADDED:
                AudioSystem::Current().OpenDevice();  // unless there is one
                break;
            case SDL_RENDER_DEVICE_RESET:
                // While the game is in the background, a phone may give its graphics memory to others.
                _device = nullptr;  // only one can exist at a time
                _device = std::make_unique<GraphicsDevice>(_window);
                break;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                    TypeComposed();
                    _events->ReleasePointers();
                }
                if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) World::Current().SetPaused(true);
                if (event.window.event == SDL_WINDOWEVENT_RESTORED) World::Current().SetPaused(false);
                if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                    // When the size changes, a resting thumb gets new coordinates, and this jump would spin
                    // the view.
                    _events->CancelTouches();
                    AdoptSize();
                }
                break;
            default:
                break;
        }
    }
}

void Window::AdoptSize() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(_window, &width, &height);
    _device->ResizeScreen(width, height);
    Device::Current().screen.SetResolution(width, height);
}

void Window::ApplyScreenSettings() {
    Screen& screen = Device::Current().screen;
    SDL_DisplayMode mode{};  // for the window's own display: another may be slower
    SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(_window), &mode);
    if (mode.refresh_rate > 0) screen.refreshRate = mode.refresh_rate;
    if (screen.width != _device->Screen().Width() || screen.height != _device->Screen().Height()) {
        SDL_SetWindowSize(_window, screen.width, screen.height);
        AdoptSize();  // the desktop may have chosen a different size
    }
    const bool staysAwake = screen.sleep == Screen::Sleep::Never;
    if (staysAwake == bool(SDL_IsScreenSaverEnabled())) {
        staysAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }
}

void Window::ApplyInputModes() {
    // On a phone, the back key closes the on-screen keyboard. Requesting it again here would reopen it.
    if (_isTyping && !SDL_IsTextInputActive()) {
        Guard("the end of text input", [] { TextInput::EndEditingOutside(nullptr); });
    }
    _isTyping = Input::HasTextFocus();
    if (_isTyping != bool(SDL_IsTextInputActive())) _isTyping ? StartTyping() : SDL_StopTextInput();
    // Release the mouse when the window loses the keyboard focus: otherwise SDL captures it again by itself
    // when the focus returns, even when it should not.
    const bool takesMouse = Input::IsMouseCaptured() && SDL_GetKeyboardFocus();
    if (takesMouse != bool(SDL_GetRelativeMouseMode()) && !(takesMouse && IsMouseElsewhere())) {
        // SDL keeps moving the pointer while the mouse is captured, so it would reappear at an edge of the
        // window.
        if (takesMouse) {
            SDL_GetMouseState(&_pointerX, &_pointerY);
        } else {
            int width = 1, height = 1;  // the window may have become smaller since the capture
            SDL_GetWindowSize(_window, &width, &height);
            SDL_WarpMouseInWindow(_window, std::min(_pointerX, width - 1), std::min(_pointerY, height - 1));
        }
        SDL_SetRelativeMouseMode(takesMouse ? SDL_TRUE : SDL_FALSE);
    }
}

void Window::StartTyping() {
    const Screen& screen = Device::Current().screen;
    int width = 1, height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    const Vector2 scale(float(width) / float(screen.width), float(height) / float(screen.height));
    const Rect field = TextInput::FocusedScreenRect();
    const Vector2 corner = Vector2::Scale({field.x, float(screen.height) - field.Max().y}, scale);
    const Vector2 size = Vector2::Scale(field.Size(), scale);
    // A phone's keyboard opens at the bottom, where chat messages are typed, and keeps this area visible.
    const SDL_Rect place{int(corner.x), int(corner.y), int(size.x), int(size.y)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
    // If an input method held back text when the player last stopped typing, that text arrives only now, and
    // without a key event. The field that was edited then already has it.
    SDL_PumpEvents();
    if (!SDL_HasEvent(SDL_KEYDOWN)) SDL_FlushEvents(SDL_TEXTEDITING, SDL_TEXTINPUT);
}

void Window::TypeComposed() {
    _typed = TextInput::Composed();
    Input::FeedText(_typed);
    TextInput::Compose("");
}

void Window::Present() {
    _device->Present();
}

}  // namespace App
