#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// The Escape key, which is the back key on phones. It closes whatever is in front, one thing at a time.
/// Anything that it can close checks it in every frame.
struct BackKey {
    /// Whether the key was released, and nothing has handled that yet. False if it has ended the editing of a
    /// text.
    static bool IsPending();
    /// The same for a button that the key presses: false while a dialog or another screen covers the button.
    static bool IsPendingFor(const Component& button);
    /// Marks the key as handled, so that whatever is behind stays open.
    static void Consume();
    /// Lets the key press a button that cancels something, if a finger could reach it. Call this in every
    /// frame.
    static void Press(const Ref<Button>& button);
};

}  // namespace Vornhelm::Tarnwick::UI
