#pragma once

namespace Vornhelm::Tarnwick::Main {

/// What the game does once, before its first scene.
struct StartUp {
    /// Connects nothing yet. A new player gets an account, so that he need not type anything.
    static void Run();
};

}  // namespace Vornhelm::Tarnwick::Main
