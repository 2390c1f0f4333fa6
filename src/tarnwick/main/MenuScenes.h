#pragma once

namespace Vornhelm::Tarnwick::Main {

/// The scenes outside of a match, by name.
struct MenuScenes {
    /// The first one, and where the game begins anew after a lost connection.
    static constexpr char Welcome[] = "Welcome";
    static constexpr char Main[] = "Main";
    // They stay loaded behind the menu.
    static constexpr char Medals[] = "Medals";
    static constexpr char Inspect[] = "Inspect";

    // The menu's tabs. The last two are also opened in matches.
    static constexpr char Play[] = "Play";
    static constexpr char Profile[] = "Profile";
    static constexpr char Inventory[] = "Inventory";
    static constexpr char Clan[] = "Clan";
    static constexpr char Friends[] = "Friends";
    static constexpr char Settings[] = "Settings";
    static constexpr char Messages[] = "Messages";
};

}  // namespace Vornhelm::Tarnwick::Main
