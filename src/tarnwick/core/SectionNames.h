#pragma once

namespace Vornhelm::Tarnwick {

/// The scenes that the game loads, apart from its levels, by their names in assets/scenes/.
struct SectionNames {
    /// The first scene, and where the game restarts after a lost connection.
    static constexpr char Welcome[] = "Welcome";
    static constexpr char Main[] = "Main";
    // These stay loaded behind the menu.
    static constexpr char Medals[] = "Medals";
    static constexpr char Inspect[] = "Inspect";

    // The menu's tabs. The last two can also be opened during a match.
    static constexpr char Play[] = "Play";
    static constexpr char Profile[] = "Profile";
    static constexpr char Inventory[] = "Inventory";
    static constexpr char Clan[] = "Clan";
    static constexpr char Friends[] = "Friends";
    static constexpr char Settings[] = "Settings";
    static constexpr char Messages[] = "Messages";

    // The match, in addition to its level's scene.
    static constexpr char Game[] = "Game";
    static constexpr char Controls[] = "Controls";
    static constexpr char GameView[] = "GameView";
};

}  // namespace Vornhelm::Tarnwick
