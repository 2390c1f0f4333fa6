#pragma once

#include <filesystem>

#include "app/Options.h"

namespace App {

/// Returns the folder for the settings, the account and the services' store.
std::filesystem::path DataFolder(const Options& options);
/// Returns the folder for data that can be fetched again.
std::filesystem::path CacheFolder(const Options& options);
/// Returns the assets folder, which is next to the program or to a folder above it.
std::filesystem::path AssetFolder(const Options& options);

}  // namespace App
