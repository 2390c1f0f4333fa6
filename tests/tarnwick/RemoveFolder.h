#pragma once

#include <filesystem>

namespace Vornhelm::Tarnwick {

/// Removes the folder with everything in it. Repeats this if it fails: background threads of the game may
/// still be writing there.
inline void RemoveFolder(const std::filesystem::path& folder) {
    std::error_code failed;
    do {
        std::filesystem::remove_all(folder, failed);
    } while (failed);
}

}  // namespace Vornhelm::Tarnwick
