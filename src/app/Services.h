#pragma once

#include "app/Options.h"

namespace App {

/// Serves in the foreground until a signal ends it, or until nobody has used the services for a minute if the
/// options say so.
void RunServices(const Options& options);

/// Starts the services of this machine as a process of their own when none answer, so that all games on it
/// share them.
void EnsureServices(const Options& options);

}  // namespace App
