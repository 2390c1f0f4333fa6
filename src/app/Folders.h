#pragma once

#include <filesystem>

#include "app/Options.h"

namespace App {

/// Returns the folder for the settings, the services' store and, unless the desktop keeps it, the account.
std::filesystem::path DataFolder(const Options& options);
/// Returns the folder for data that can be fetched again.
std::filesystem::path CacheFolder(const Options& options);
/// Returns the assets folder: the one that the options name or, without one, the first that is found in the
/// program's folder and the folders above it.
std::filesystem::path AssetFolder(const Options& options);

}  // namespace App
