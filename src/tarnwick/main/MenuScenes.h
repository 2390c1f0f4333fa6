#pragma once

namespace Vornhelm::Tarnwick::Main {

/// The scenes outside of a match, by name.
struct MenuScenes {
    /// The first one, and where the game begins anew after a lost connection.
    static constexpr char Welcome[] = "Welcome";
    static constexpr char Main[] = "Main";
};

}  // namespace Vornhelm::Tarnwick::Main
