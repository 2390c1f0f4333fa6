#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Key.h"
#include "engine/math/Vector2.h"

namespace Engine {

/// One finger on the screen. Positions are pixels from the bottom left.
struct Touch {
    int fingerId = 0;
    Vector2 position;
    Vector2 movement;  // since the last frame
    TouchPhase phase = TouchPhase::Began;
    /// It went down on something of the canvas that answers to fingers, as a button or a list, and belongs to
    /// that for as long as both are there. Whoever reads touches himself leaves such a finger alone: else
    /// pausing a match would also fire. The canvas decides before any EachFrame runs.
    bool isTaken = false;
};

/// Something typed into a text field: characters, or a key that edits.
struct Keystroke {
    std::string text;
    Key key = Key::None;
    bool withShift = false, withControl = false;
};

/// What the player does with his hands. All of it holds still within a frame.
///
/// Nothing gets lost between two frames: a key or finger that goes down and up within one is seen to go down
/// in the next frame and up in the one after it.
class Input {
  public:
    // --- Fingers, in the order in which they came ---

    static const std::vector<Touch>& Touches();
    /// The same as Touch::isTaken for the latest press of the left mouse button.
    static bool IsMouseTaken();
    /// The player's latest press was a finger's, neither a key's nor the mouse's.
    static bool WasTouchedLast();

    // --- Keys, mouse buttons, and buttons by name: Slot1 to Slot5, Reload ---

    static bool WasPressed(Key key);   // in this frame
    static bool IsHeld(Key key);       // also in the frame in which it was pressed
    static bool WasReleased(Key key);  // in this frame
    static bool WasPressed(MouseButton button);
    static bool IsHeld(MouseButton button);
    static bool WasReleased(MouseButton button);
    /// Other names raise ArgumentError.
    static bool WasPressed(std::string_view button) { return WasPressed(KeyOf(button)); }
    static bool IsHeld(std::string_view button) { return IsHeld(KeyOf(button)); }
    static bool WasReleased(std::string_view button) { return WasReleased(KeyOf(button)); }

    /// What the player finds printed on a key. Keys count by their place: a French keyboard has a Z on W.
    static std::string Printed(Key key);

    // --- Mouse and axes ---

    static Vector2 MousePosition();
    /// Notches turned in this frame, away from the player.
    static float MouseWheel();
    /// Horizontal and Vertical, -1 to 1, from the keys for walking; LookX (right) and LookY (up) from the
    /// mouse's movement. Other names raise ArgumentError.
    static float Axis(std::string_view name);
    /// Hides the pointer and lets the mouse move without end, for looking around.
    static void SetMouseCaptured(bool isCaptured);
    static bool IsMouseCaptured();

    // --- Typing ---

    /// While a text field has the focus, all keys but Escape read as up, and what is typed goes to
    /// Keystrokes. A key that is held when this changes has to be pressed anew.
    static void SetTextFocus(bool hasFocus);
    static bool HasTextFocus();
    static const std::vector<Keystroke>& Keystrokes();

    // --- What happens: told by the window, by a script or by a test. It counts from the next frame on. ---

    static void Feed(Key key, bool isDown, bool withShift = false, bool withControl = false);
    static void SetPrinted(Key key, std::string text);
    static void Feed(MouseButton button, bool isDown);
    static void FeedMouse(Vector2 position, Vector2 movement);
    static void FeedWheel(float notches);
    static void FeedTouch(int fingerId, TouchPhase phase, Vector2 position);
    /// A number for a finger that goes down. None comes again before a whole frame without it: who compares
    /// the numbers of two frames would take the new finger for the one that has gone, and miss a quick tap.
    static int FreeFingerId();
    static void FeedText(std::string text);

    // --- For the canvas ---

    static void TakeTouch(int fingerId) { SetTouchTaken(fingerId, true); }
    static void TakeMouse() { SetMouseTaken(true); }
    /// What they went down on has gone. A thumb that waits for a dialog to close can go on with the game.
    static void FreeTouch(int fingerId) { SetTouchTaken(fingerId, false); }
    static void FreeMouse() { SetMouseTaken(false); }

  private:
    static Key KeyOf(std::string_view button);
    static void SetTouchTaken(int fingerId, bool isTaken);
    static void SetMouseTaken(bool isTaken);
};

}  // namespace Engine
