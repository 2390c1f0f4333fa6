#pragma once

namespace Vornhelm::Tarnwick::Main {

/// Prepares the game once, before its first scene.
struct StartUp {
    /// Creates an account for a new player, who need not type anything. Does not connect to anything yet.
    static void Run();
};

}  // namespace Vornhelm::Tarnwick::Main
