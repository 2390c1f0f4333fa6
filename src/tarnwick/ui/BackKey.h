#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// The Escape key, which is the back key on phones. It closes whatever is in front, one thing at a time, or
/// pauses the match. Anything that responds to it checks it in every frame.
struct BackKey {
    /// Whether the key was released, and nothing has handled that yet. False if it has ended text editing.
    static bool IsPending();
    /// The same for a button or menu that responds to the key: false while something else covers it.
    static bool IsPendingFor(const Component& button);
    /// Marks the key as handled, so that whatever is behind stays open.
    static void Consume();
    /// Lets the key press the button, if a finger could reach it. Call this in every frame.
    static void Press(const Ref<Button>& button);
};

}  // namespace Vornhelm::Tarnwick::UI
