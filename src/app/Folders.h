#pragma once

#include <filesystem>

#include "app/Options.h"

namespace App {

/// Settings, account and the services' store.
std::filesystem::path DataFolder(const Options& options);
/// What can be fetched again.
std::filesystem::path CacheFolder(const Options& options);
/// They lie beside the program, or beside a folder above it.
std::filesystem::path AssetFolder(const Options& options);

}  // namespace App
