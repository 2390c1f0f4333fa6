#pragma once

#include <filesystem>

namespace Vornhelm::Tarnwick {

/// With all that is in it. Threads of the game may still write there: what it keeps in the background.
inline void RemoveFolder(const std::filesystem::path& folder) {
    std::error_code failed;
    do {
        std::filesystem::remove_all(folder, failed);
    } while (failed);
}

}  // namespace Vornhelm::Tarnwick
