#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// The Escape key, which is the back key of phones. It closes what lies in front, one thing at a time.
/// Whoever can be closed by it asks in every frame.
struct BackKey {
    /// It was released, and nobody has taken it yet. Not when it has ended the editing of a text.
    static bool IsFree();
    /// The same for a button that stands for it: not while a dialog or another screen covers the button.
    static bool IsFreeFor(const Component& button);
    /// What lies behind stays.
    static void Take();
    /// Once a frame, for the button that cancels something: the key presses it where a finger could.
    static void Press(const Ref<Button>& button);
};

}  // namespace Vornhelm::Tarnwick::UI
