#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"

namespace Engine {

/// The keys that the game knows, by their position on a US keyboard.
enum class Key : std::uint8_t {
    None,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    Space,
    Escape,
    Enter,
    Tab,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    LeftShift,
    RightShift,
    LeftControl,
    RightControl,
    LeftAlt,
    RightAlt
};
ENUM_NAMES(Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit0,
           Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Space, Escape, Enter, Tab,
           Backspace, Delete, Left, Right, Up, Down, Home, End, LeftShift, RightShift, LeftControl,
           RightControl, LeftAlt, RightAlt)

enum class MouseButton : std::uint8_t { Left, Right, Middle };
ENUM_NAMES(MouseButton, Left, Right, Middle)

enum class TouchPhase : std::uint8_t { Began, Moved, Stationary, Ended, Cancelled };
ENUM_NAMES(TouchPhase, Began, Moved, Stationary, Ended, Cancelled)

}  // namespace Engine
