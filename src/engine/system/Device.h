#pragma once

#include <filesystem>
#include <string>

#include "engine/math/Rect.h"

namespace Engine {

/// The screen that the player sees the game on. Sizes are in pixels.
///
/// The program applies what is set here: changing width and height changes the resolution.
struct Screen {
    /// The resolution in which the game draws and receives touches.
    int width = 1280, height = 720;
    /// The resolution of the whole display.
    int nativeWidth = 1280, nativeHeight = 720;
    /// The part that is not hidden by a notch or rounded corners, in fractions of the screen from its bottom
    /// left.
    Rect safeArea{0, 0, 1, 1};

    /// Frames per second that the display shows.
    int refreshRate = 60;
    /// Has no effect above the display's refresh rate.
    int targetFrameRate = 999;

    /// The time without a touch after which the display turns off.
    enum class Sleep { SystemDefault = -2, Never = -1 };
    Sleep sleep = Sleep::SystemDefault;

    void SetResolution(int newWidth, int newHeight) {
        width = newWidth;
        height = newHeight;
    }
};

/// The machine that the game runs on. The program fills `Current` when it starts; tests set the values that
/// they need.
struct Device {
    enum class Kind { Desktop, Android, Ios };
    Kind kind = Kind::Desktop;
    bool IsAndroid() const { return kind == Kind::Android; }
    bool IsIos() const { return kind == Kind::Ios; }
    bool IsMobile() const { return kind != Kind::Desktop; }

    /// Identifies this installation. It stays the same from one run to the next.
    std::string id;
    /// In MB.
    int memory = 0;
    std::string applicationVersion;
    /// Folders for data that must not be lost, and for data that can be downloaded again.
    std::filesystem::path dataFolder, cacheFolder;

    Screen screen;

    static Device& Current();

    /// Determines memory and id. The id is created in the first run and stored in the data folder.
    void DetectMemoryAndId();
};

}  // namespace Engine
