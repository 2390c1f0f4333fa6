#pragma once

#include <filesystem>
#include <string>

#include "engine/math/Rect.h"

namespace Engine {

/// What the player sees the game on. Sizes are in pixels.
///
/// The program follows what is written here: another width and height change the resolution.
struct Screen {
    /// What the game draws and in which it gets its touches.
    int width = 1280, height = 720;
    /// What the display has at best.
    int nativeWidth = 1280, nativeHeight = 720;
    /// The part that no notch and no rounded corner hides: fractions of the screen from its bottom left.
    Rect safeArea{0, 0, 1, 1};

    /// Pictures a second that the display shows.
    int refreshRate = 60;
    /// More than the display shows means as many as it shows.
    int targetFrameRate = 999;

    /// After how long without a touch the display goes dark.
    enum class Sleep { AsTheSystemSays = -2, Never = -1 };
    Sleep sleep = Sleep::AsTheSystemSays;

    void SetResolution(int newWidth, int newHeight) {
        width = newWidth;
        height = newHeight;
    }
};

/// The machine that the game runs on: one record for the process. The program fills it at its start; tests
/// write into it what they want to have.
struct Device {
    enum class Kind { Desktop, Android, Ios };
    Kind kind = Kind::Desktop;
    bool IsAndroid() const { return kind == Kind::Android; }
    bool IsIos() const { return kind == Kind::Ios; }
    bool IsMobile() const { return kind != Kind::Desktop; }

    /// Tells this installation from all others, and stays from one run to the next.
    std::string id;
    /// In MB.
    int memory = 0;
    std::string applicationVersion;
    /// What must not get lost, and what can be fetched again.
    std::filesystem::path dataFolder, cacheFolder;

    Screen screen;

    static Device& Current();

    /// Finds out memory and id. The id is made at the first run and kept in the data folder.
    void Recognise();
};

}  // namespace Engine
