#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Key.h"
#include "engine/math/Vector2.h"

namespace Engine {

/// One finger on the screen. Positions are in pixels from the bottom left.
struct Touch {
    int fingerId = 0;
    Vector2 position;
    Vector2 movement;  // since the last frame
    TouchPhase phase = TouchPhase::Began;
    /// Whether it went down on a canvas element that reacts to touches, such as a button or a list. It then
    /// belongs to that element for as long as both exist. Code that reads touches itself must ignore such a
    /// finger: otherwise, a tap on the pause button would also fire the weapon. The canvas decides before any
    /// EachFrame runs.
    bool isTaken = false;
};

/// Something typed into a text field: characters or a key.
struct Keystroke {
    std::string text;
    Key key = Key::None;
    bool withShift = false, withControl = false;
};

/// The player's input. Keys, buttons and positions stay the same within a frame, except that all keys but
/// Escape are released when a text field gets the focus.
///
/// Nothing is lost between two frames: if a key or finger goes down and up within one frame, it is down in
/// the next frame and up in the one after that.
class Input {
  public:
    // --- Touches and clicks ---

    /// The fingers, in the order in which they went down.
    static const std::vector<Touch>& Touches();
    /// The same as Touch::isTaken for the latest press of the left mouse button.
    static bool IsMouseTaken();
    /// Whether the player's latest press was made with a finger, not with a key or the mouse.
    static bool WasTouchedLast();

    // --- Keys, mouse buttons, and buttons by name: Slot1 to Slot5, Reload ---

    static bool WasPressed(Key key);   // in this frame
    static bool IsHeld(Key key);       // including the frame in which it was pressed
    static bool WasReleased(Key key);  // in this frame
    static bool WasPressed(MouseButton button);
    static bool IsHeld(MouseButton button);
    static bool WasReleased(MouseButton button);
    /// Throws ArgumentError for other names.
    static bool WasPressed(std::string_view button) { return WasPressed(KeyOf(button)); }
    static bool IsHeld(std::string_view button) { return IsHeld(KeyOf(button)); }
    static bool WasReleased(std::string_view button) { return WasReleased(KeyOf(button)); }

    /// Returns what is printed on the player's key. Keys are identified by position: on a French keyboard,
    /// `Key::W` is labelled Z.
    static std::string KeyLabel(Key key);

    // --- Mouse and axes ---

    static Vector2 MousePosition();
    /// The notches by which the wheel was turned in this frame; positive away from the player.
    static float MouseWheel();
    /// Horizontal and Vertical, -1 to 1, from the walking keys; LookX (right) and LookY (up) from the mouse's
    /// movement. Throws ArgumentError for other names.
    static float Axis(std::string_view name);
    /// Hides the pointer and lets the mouse move without limits, for looking around.
    static void SetMouseCaptured(bool isCaptured);
    static bool IsMouseCaptured();

    // --- Typing ---

    /// While a text field has the focus, all keys except Escape count as up, and what is typed goes to
    /// Keystrokes. If one of these keys is held when the focus changes, it has to be pressed again.
    static void SetTextFocus(bool hasFocus);
    static bool HasTextFocus();
    static const std::vector<Keystroke>& Keystrokes();

    // --- For the window, scripts and tests. Events take effect in the next frame or later. ---

    static void Feed(Key key, bool isDown, bool withShift = false, bool withControl = false);
    static void SetKeyLabel(Key key, std::string text);
    static void Feed(MouseButton button, bool isDown);
    static void FeedMouse(Vector2 position, Vector2 movement);
    static void FeedWheel(float notches);
    static void FeedTouch(int fingerId, TouchPhase phase, Vector2 position);
    /// Returns an id for a finger that goes down. An id is only reused after a whole frame without it: code
    /// that compares the ids of two frames would otherwise mistake the new finger for the old one, and miss a
    /// quick tap.
    static int NewFingerId();
    static void FeedText(std::string text);

    // --- For the canvas ---

    static void TakeTouch(int fingerId) { SetTouchTaken(fingerId, true); }
    static void TakeMouse() { SetMouseTaken(true); }
    /// Call these when the element is gone. A thumb that waits for a dialog to close can then continue with
    /// the game.
    static void FreeTouch(int fingerId) { SetTouchTaken(fingerId, false); }
    static void FreeMouse() { SetMouseTaken(false); }

  private:
    static Key KeyOf(std::string_view button);
    static void SetTouchTaken(int fingerId, bool isTaken);
    static void SetMouseTaken(bool isTaken);
};

}  // namespace Engine
