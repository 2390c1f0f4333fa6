#include "app/Folders.h"

#include <cstdlib>

namespace App {
namespace {

namespace fs = std::filesystem;

/// Returns the game's folder in one of the user's folders, which the desktop's XDG rules define.
fs::path UserFolder(const char* variable, const char* byDefault) {
    const char* folder = std::getenv(variable);
    if (folder && *folder) return fs::path(folder) / "tarnwick";
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / byDefault / "tarnwick";
}

}  // namespace

fs::path DataFolder(const Options& options) {
    return options.data.empty() ? UserFolder("XDG_DATA_HOME", ".local/share") : options.data;
}

fs::path CacheFolder(const Options& options) {
    return options.data.empty() ? UserFolder("XDG_CACHE_HOME", ".cache") : options.data / "cache";
}

fs::path AssetFolder(const Options& options) {
    if (!options.assets.empty()) return options.assets;
    fs::path folder = fs::canonical("/proc/self/exe").parent_path();
    while (!fs::is_directory(folder / "assets")) {
        if (folder == folder.parent_path()) {
            throw Engine::ResourceNotFoundError("no \"assets\" folder next to the program or above it");
        }
        folder = folder.parent_path();
    }
    return folder / "assets";
}

}  // namespace App
